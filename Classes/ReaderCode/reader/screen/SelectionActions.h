#pragma once

#include "core/MainQueue.h"
#include "reader/section/NRBookSectionViewDelegate.h"

#include <QPointer>

#include <functional>

class DictionaryPopup;
class ViewController;

/// Answers what is asked for on a page: the dictionary and footnotes in popups, the web in the reader's browser.
class SelectionActions : public SectionActionDelegate {
public:
    explicit SelectionActions(ViewController& screen) : screen_(screen) {}

    /// Answers whether the tap was one to turn the page.
    std::function<bool(QPointF)> onTap;
    std::function<void()> onDownloadSection;
    std::function<void()> onHighlightsChange;

    bool closePopups() override;
    void tappedLocation(QPointF point, bool mayBeDoubleClick) override;
    bool isPagingAt(QPointF point) const override;
    void downloadSection(const QString&) override { onDownloadSection(); }

    void menuActionTranslate(const QString& text) override;
    void menuActionDictionary(NRBookSectionView& view, const QString& text, const QRectF& selection) override;
    void menuActionSearch(const QString& text) override;
    void menuActionBaiduBaike(const QString& text) override;
    void menuActionWikiBaike(const QString& text) override;

    void highlightsWillChange() override { onHighlightsChange(); }

    void needPresentAnnotation(const QString& content, const QRectF& mark) override;
    void needPresentWebPage(const QUrl& url) override;

private:
    ViewController& screen_;
    QPointer<DictionaryPopup> defView_;
    /// Where the word of the popup is selected.
    QPointer<NRBookSectionView> selecting_;
    Timer heldClick_;
    std::optional<QPointF> pagingAt_;
    Timer paging_;
};
