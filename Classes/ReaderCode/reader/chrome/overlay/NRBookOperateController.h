#pragma once

#include "readerchrome/NRBookControllerInfoSource.h"
#include "readerchrome/overlay/NRBookOperateDelegate.h"
#include "readerchrome/util/CommonViewController.h"

class OverlayFooter;
class OverlayHeader;
class ProgressPanel;
class SettingsPanel;

/// The controls over the page: a bar at the top, one at the bottom, and above that the settings or the progress.
///
/// It keeps nothing of the book: it asks its source, stores the reader's settings, and tells its delegate. Its views
/// are made when it is first presented, and until then the two refreshes cost nothing.
class NRBookOperateController : public CommonViewController {
public:
    NRBookOperateController(NRBookControllerInfoSource& infoSource, NRBookOperateDelegate* delegate);

    /// Over the whole of `host`, always with the settings.
    void uiPresentAndAddToSuperView(View* host, bool animated);
    void uiDismissAndRemoveFromSuperViewAnimated(bool animated);
    /// False from the start of the dismissal.
    bool isPresented() const { return isActive(); }

    void uiRefreshBookmarkStateAnimated(bool animated = false);
    /// -1 is the current page.
    void uiRefreshReadProgressWithForcePageIndex(int page);
    /// Runs by itself on Notifications::kNight.
    void uiRefreshSkin(bool showMenu);

    /// The bytes of the book's file; 0 when it is missing.
    qint64 getBookSize() const;

    bool goBack() override;

protected:
    void viewDidLoad() override;

private:
    void wireHeader();
    void wireFooter();
    void wireSettings();
    void wireProgress();

    /// Null shows none.
    void showPanel(View* panel);
    void placeBars(bool inSight);
    void actionSwipe(SwipeGesture::Direction direction);
    void actionButtonAddBookmark();
    void actionButtonMode();
    void actionButtonFeedback();
    int pageCount() const;

    NRBookControllerInfoSource& infoSource_;
    NRBookOperateDelegate& delegate_;
    View* viewGesture_ = nullptr;
    OverlayHeader* viewHeader_ = nullptr;
    OverlayFooter* viewFooter_ = nullptr;
    SettingsPanel* viewSetting_ = nullptr;
    ProgressPanel* viewProgress_ = nullptr;
    View* panel_ = nullptr;
    Lifetime sliding_;
};
