#pragma once

#include "ui/view/View.h"

#include <QJsonValue>

class EntryDrawing;
class Spinner;
class WebView;

/// The button under a section that shows less than its dictionary has.
struct MoreButton {
    QString title;
    /// The whole entry is at hand; otherwise the server has to be asked for it.
    bool local = true;
};

/// A white card on which the packaged template draws one dictionary's model. The page on it is made when first needed,
/// and shows only once its picture is that of the current model: the word before never flashes up. While the web engine
/// starts, an `EntryDrawing` shows what the page will.
class DictResultWebView : public View {
public:
    enum class Form {
        /// The short form, as high as its content, in a list that does the scrolling.
        Section,
        /// Everything, scrolling inside the view.
        Full,
    };

    /// What the page answers for a model.
    struct Report {
        double height = 0;
        std::optional<MoreButton> more;
        /// The definition as the wordbook would keep it; empty for dictionaries that give none.
        QString wordbook;
    };

    explicit DictResultWebView(Form form);

    /// The report has come or changed.
    std::function<void()> onReport;
    std::function<void()> onDrawn;
    std::function<void(const QString& link)> onLink;

    /// What is on show stays until the new model is drawn; `clear` first when it is another word's.
    void render(const QString& id, const QJsonValue& model);
    /// Back to a blank card without a report.
    void clear();

    bool hasModel() const { return !id_.isEmpty(); }
    const QString& dictId() const { return id_; }
    /// Nothing between `clear` and the page's next answer.
    const std::optional<Report>& report() const { return report_; }
    /// The template is loaded, so the answer to the last `render` is only moments away.
    bool isAboutToAnswer() const;
    bool isDrawn() const { return drawn_; }
    /// The page's height, or a guess while it has not answered.
    double contentHeight() const;

    /// Makes the page, if there is none, and draws the current model on it.
    void loadHTMLView();
    /// Gives the page's memory back. Model and report stay, for `loadHTMLView`.
    void releasePage();
    void scrollToTop();

protected:
    void layoutSubviews() override;

private:
    void send();
    void receive(const QJsonValue& answer);
    void hidePage();
    /// Until the page can show it, if that is a matter of more than a moment.
    void drawEntry();
    void removeDrawing();
    void setContentHeight(double height);
    void placePage();

    const Form form_;
    Spinner* spinner_;
    EntryDrawing* drawing_ = nullptr;
    WebView* page_ = nullptr;
    QString id_;
    QJsonValue model_;
    std::optional<Report> report_;
    /// Counts the models; the page names the one that it reports about.
    int number_ = 0;
    /// Of the first model that this page was given, or 0.
    int firstNumber_ = 0;
    bool answered_ = true;
    bool drawn_ = false;
    Lifetime rendering_;
};
