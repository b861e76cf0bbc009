#pragma once

#include "kit/screens/KemlinHideInputViewContoller.h"
#include "query/IndexQueryInputViewDelegate.h"
#include "result/DictLookup.h"
#include "result/Voice.h"

class DictResultListView;
class IndexQueryInputView;
class QueryLanguageChooser;
class QueryListView;
struct MoreButton;

/// A word's result page. `DictLookup` finds what there is to show and `DictResultListView` shows it; the screen joins
/// them to the search bar and to the screens that a result leads to.
class DictResultViewController : public KemlinHideInputViewContoller, private IndexQueryInputViewDelegate {
public:
    enum class Style {
        /// With a search bar, suggestions and history of its own. Cancelling posts kCancelIndexInput and pops it.
        Search,
        /// One word under a navigation bar.
        WordPage,
    };

    explicit DictResultViewController(Style style = Style::Search);

    /// Pushes a screen with the word onto the stack of `from`.
    static void openWord(ViewController& from, const QString& word, Style style = Style::WordPage);

    /// Looks the word up at once, whether the screen shows yet or not.
    void directQueryDict(const QString& word);
    /// Loads the page of the main dictionary, so that the first lookup need not wait for it.
    void preloadResultCells();

    bool allowsSwipeBack() const override { return style_ == Style::WordPage; }
    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void touchesBegan(const Touch&) override { view()->endEditing(); }
    bool keyPressed(const QKeyEvent& key) override;
    void scrollToTop() override;
    void clearEdit() override;

private:
    void addResultList();
    void addSearchViews();
    void showQueryList(const QString& text);
    void showWord(const QString& word);
    void setShowsResult(bool shows);
    void releaseCoveredPages();

    void textBeginToInput(const QString& text) override;
    void textDidChange(const QString& text) override { showQueryList(text); }
    void invokeQuery(const QString& text) override;
    void invokeCancel() override;
    void invokeLanguageSelection() override;
    void languageDidChange();

    void showComplete(const QString& id, const MoreButton& more);
    void followLink(const QString& id, const QString& link);
    void actionAccent(Voice voice);
    void actionGlobalPronounce();
    void actionAddToWordbook();

    const Style style_;
    DictLookup lookup_;
    /// The word last looked up, until the search bar is emptied.
    QString currentWord_;
    DictResultListView* results_ = nullptr;
    IndexQueryInputView* inputView_ = nullptr;
    QueryListView* queryList_ = nullptr;
    QueryLanguageChooser* ddLang_ = nullptr;
    bool changingWordbook_ = false;
};
