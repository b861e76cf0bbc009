#pragma once

#include "offline/OfflineDictStore.h"
#include "ui/lists/TableViewCell.h"

class ProgressView;
class Switch;

/// A row of a card on the offline dictionary screen: a name, a second line or a progress bar, and what can be done.
class OfflineDictCell : public TableViewCell {
public:
    static constexpr double kDownloadHeight = 72;

    OfflineDictCell();

    /// Begins a row; the calls below add to it. A `warning` is drawn in red.
    void show(const QString& name, const QString& detail, bool warning = false);
    void showCheck();
    void showButton(const QString& title, std::function<void()> action);
    void showSwitch(bool on, std::function<void(bool)> onChanged);
    void showDelete(std::function<void()> action);
    void showDownload(const OfflineDictStore::Download& download, std::function<void()> pauseOrResume,
                      std::function<void()> cancel);
    /// Which corners follow the card's, and whether a line parts the row from the one above.
    void setPosition(bool first, bool last);

    void setHighlighted(bool highlighted) override;
    QString accessibleValue() const override;

protected:
    void layoutSubviews() override;
    QString shownText() const override;

private:
    View* card_;
    View* line_;
    Label* name_;
    Label* detail_;
    ProgressView* progress_;
    ImageView* check_;
    Button* button_;
    Switch* switch_;
    Button* pause_;
    Button* cancel_;
    Button* delete_;
};

/// "38.7", for megabytes.
QString megabytes(qint64 bytes);
