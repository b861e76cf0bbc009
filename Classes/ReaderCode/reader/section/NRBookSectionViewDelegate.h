#pragma once

#include <QRectF>
#include <QUrl>

class NRBookSectionView;

/// What a section view tells whoever pages through the book.
class NRBookSectionViewDelegate {
public:
    virtual ~NRBookSectionViewDelegate() = default;

    /// It has been measured, or it shows that it cannot be read.
    virtual void bookSectionViewDidFinishedLoad(NRBookSectionView&) {}
    /// What its page shows is no longer the same.
    virtual void bookSectionViewDidChange(NRBookSectionView&) {}

    /// Its pages have moved, perhaps beyond their first or last: see `overscroll()`.
    virtual void bookSectionViewDidScroll(NRBookSectionView&) {}
    /// A drag has ended that asks for the page before (-1) or the next (1). Unless it is turned, the page slides back.
    virtual void bookSectionViewWantsTurn(NRBookSectionView&, int step) {}
    virtual void bookSectionViewDidEndScrollAnimation(NRBookSectionView&) {}

    /// The page that stands for a missing section offers to read on.
    virtual void bookSectionViewReadableJump(NRBookSectionView&, const QString& originalId) {}
};

/// What a person asks for on a page, other than to turn it. Points and rectangles are in the window.
class SectionActionDelegate {
public:
    virtual ~SectionActionDelegate() = default;

    /// A touch has gone down on the page. True if that has closed something, which is then all that a tap does.
    virtual bool closePopups() { return false; }
    /// Beside all links. What `mayBeDoubleClick` counts only if no further touch follows at once.
    virtual void tappedLocation(QPointF point, bool mayBeDoubleClick) {}
    /// A tap has just turned a page, from this very place: whoever clicks there again is paging, however quickly.
    virtual bool isPagingAt(QPointF point) const { return false; }
    /// The page that stands for a missing section offers to fetch it.
    virtual void downloadSection(const QString& originalId) {}

    virtual void menuActionTranslate(const QString& text) {}
    /// The selection stays until the view is told to clear it.
    virtual void menuActionDictionary(NRBookSectionView&, const QString& text, const QRectF& selection) {}
    virtual void menuActionSearch(const QString& text) {}
    virtual void menuActionShare(const QString& text) {}
    virtual void menuActionBaiduBaike(const QString& text) {}
    virtual void menuActionWikiBaike(const QString& text) {}

    /// A highlight is being made, recoloured or removed.
    virtual void highlightsWillChange() {}

    virtual void needPresentAnnotation(const QString& content, const QRectF& mark) {}
    /// `path` lies in the book's folder. The tap counts as one beside all links as well.
    virtual void needPresentImage(const QString& path, const QRectF& rect, const QString& title) {}
    /// An http or https address.
    virtual void needPresentWebPage(const QUrl& url) {}
};
