#pragma once

#include "home/HomeFeed.h"
#include "kit/screens/KemlinHideInputViewContoller.h"
#include "query/IndexQueryInputViewDelegate.h"
#include "ui/lists/WaterfallView.h"

class BootAdPull;
class Button;
class DictResultViewController;
class IndexHeaderView;
class IndexQueryInputView;
class KLADWebViewController;
class KemlinSimpleWebviewController;
class QueryLanguageChooser;
class QueryListView;
class RefreshTableHeaderView;

/// The first tab: the feed under its header, and the search that takes the feed's place while a word is typed.
///
/// `HomeFeed` decides what the cards are. Showing them is in the source file ending _feed, searching in _search.
class IndexContainerViewController : public KemlinHideInputViewContoller,
                                     private HomeFeedDelegate,
                                     private WaterfallViewDelegate,
                                     private IndexQueryInputViewDelegate {
public:
    IndexContainerViewController();
    ~IndexContainerViewController() override;

    /// Shows a word's result without going through the search.
    void queryWord(const QString& word);
    /// Makes the suggestion rows, the result screen and its page, so that neither the first key nor the first lookup
    /// has to wait for them.
    void preloadLookup();
    /// Puts a pushed item first in the feed, and opens it.
    void processPushInfo(const IndexDataItem& item);
    /// Opens a link in the app's browser.
    void pushSimpleWebViewWithURL(const QString& url);
    /// Fetches today's cards without a word to the user.
    void updateHomepageBackground();
    /// It is given the feed's answers, which carry its plan.
    void setAdWebViewController(std::weak_ptr<KLADWebViewController> controller) { adWebViewController_ = controller; }

    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    bool keyPressed(const QKeyEvent& key) override;
    void scrollToTop() override;
    void clearEdit() override;

private:
    // ---- Leaving the screen
    void observeRequests();
    void select(const IndexDataItem& item);
    void openDailySentence(const IndexDataItem& item);
    void pushSimpleWebview(const IndexDataItem& item);
    void pushBrowser(const QString& url, const QString& infoId = {}, const QJsonObject& item = {});
    DictResultViewController& dictController();

    // ---- The feed
    void addFeedViews();
    void showFloatingBar(bool shown, bool animated);
    void updateStatusBar();

    void feedDidChangeCards() override;
    void feedDidFindHeaderItem(const IndexDataItem& item) override;
    void feedDidClear() override;
    void feedDidReceive(const QByteArray& answer) override;
    void feedDidEndRefreshing() override;
    void feedDidEndLoadingOlder() override;
    void feedHasNotice(const QString& text) override;

    int numberOfCells(WaterfallView&) override { return feed_.count(); }
    double heightForCell(WaterfallView&, int index) override;
    Control* cellAt(WaterfallView& grid, int index) override;
    void didSelectCell(WaterfallView&, int index) override;
    void scrollViewWillBeginDragging(ScrollView& grid) override;
    void scrollViewDidScroll(ScrollView& grid) override;
    void scrollViewDidEndDragging(ScrollView&, bool willDecelerate) override;

    // ---- The search
    void addSearchViews();
    void restSearchViews();
    void placeSearchViews(double top, double alpha);
    bool switchesWatchAdMode(const QString& word);

    void queryWordTapped() override;
    void btnCameraTapped() override;
    void textDidChange(const QString& text) override;
    void invokeQuery(const QString& word) override;
    void invokeCancel() override;
    void invokeLanguageSelection() override;

    HomeFeed feed_;
    WaterfallView* collectionView_ = nullptr;
    IndexHeaderView* header_ = nullptr;
    RefreshTableHeaderView* topRefreshView_ = nullptr;
    RefreshTableHeaderView* bottomRefreshView_ = nullptr;
    Button* btnScrollToTop_ = nullptr;
    /// Floats over the feed once the header's own has scrolled away, and takes the text in the search.
    IndexQueryInputView* inputView_ = nullptr;
    QueryListView* suggestAndHistoryTableView_ = nullptr;
    QueryLanguageChooser* languageDropDownBox_ = nullptr;
    std::shared_ptr<DictResultViewController> dictController_;
    std::weak_ptr<KemlinSimpleWebviewController> simpleWebView_;
    std::weak_ptr<KLADWebViewController> adWebViewController_;
    std::unique_ptr<BootAdPull> bootAdPull_;

    /// The feed's offset when its direction was last judged.
    double lastPosition_ = 0;
    /// Where the search bar rose from, and returns to.
    double searchOrigin_ = 0;
    bool floatingBarShown_ = false;
    bool searching_ = false;
    bool hasSearched_ = false;
    /// Of the bar's coming or going that is under way.
    Lifetime barChange_;
};
