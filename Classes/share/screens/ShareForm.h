#pragma once

#include "share/base/TextLimit.h"
#include "share/screens/ShareScreen.h"

class ImageView;
class Label;
class TextView;

/// The text that is about to be shared, its picture, and how many characters are left.
class ShareForm : public ShareScreen {
public:
    ShareForm(Owner owner, const QString& title, QString text, QImage picture, TextLimit limit);

    /// The form stays, and waits, until it is closed or told otherwise.
    std::function<void(const QString& text)> onSend;

    void setSending(bool sending);
    /// For a text that somebody else has now, who may never answer: it can be sent again.
    void showNote(const QString& words);
    /// Gives the text back to be changed or sent again.
    void showFailure(const QString& words);

protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;
    void viewDidLayoutSubviews() override;

private:
    qsizetype charactersLeft() const;
    void update();
    void send();

    const QString initialText_;
    const QImage picture_;
    const TextLimit limit_;
    bool sending_ = false;
    View* card_ = nullptr;
    TextView* text_ = nullptr;
    ImageView* thumbnail_ = nullptr;
    Label* counter_ = nullptr;
    Label* note_ = nullptr;
    Spinner* ring_ = nullptr;
    Button* send_ = nullptr;
};
