#pragma once

#include "books/MSSettings.h"
#include "ui/view/Gesture.h"

class NRBookOperateController;

/// What a person asks for on the overlay.
class NRBookOperateDelegate {
public:
    using Overlay = NRBookOperateController;
    using PageMode = MSSettings::PageMode;

    virtual ~NRBookOperateDelegate() = default;

    /// A tap between the bars, or Escape. The overlay stays until it is dismissed.
    virtual void operateControllerBackgroundTouched(Overlay&) {}
    /// Left or right. The overlay has gone already.
    virtual void operateControllerActionSwipe(Overlay&, SwipeGesture::Direction) {}

    virtual void operateControllerActionButtonBack(Overlay&) {}
    virtual void operateControllerActionButtonCatalog(Overlay&) {}
    virtual void operateControllerActionButtonSearch(Overlay&) {}
    virtual void operateControllerActionButtonShare(Overlay&) {}
    virtual void operateControllerActionButtonBookDetail(Overlay&) {}

    /// The current page has gained or lost its bookmark.
    virtual void operateControllerBookmarkOperated(Overlay&) {}
    virtual void operateControllerJumpToPageIndex(Overlay&, int page) {}
    /// To the page that the last jump has left.
    virtual void operateControllerJumpBack(Overlay&) {}

    /// The setting is stored between the two calls of each pair.
    virtual void operateControllerWillChangeFontSize(Overlay&, int from, int to) {}
    virtual void operateControllerDidChangeFontSize(Overlay&, int from, int to) {}
    virtual void operateControllerWillChangePageMode(Overlay&, PageMode from, PageMode to) {}
    virtual void operateControllerDidChangePageMode(Overlay&, PageMode from, PageMode to) {}
    /// Only by day. Night and day are announced by Notifications::kNight.
    virtual void operateControllerActionThemeChanged(Overlay&, const QString& to, const QString& from) {}
};
