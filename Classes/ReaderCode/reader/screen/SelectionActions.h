#pragma once

#include "reader/section/NRBookSectionViewDelegate.h"

#include <QPointer>

#include <functional>

class DictionaryPopup;
class ViewController;

/// Answers what is asked for on a page: the dictionary and footnotes in popups, the web in the reader's browser.
class SelectionActions : public SectionActionDelegate {
public:
    explicit SelectionActions(ViewController& screen) : screen_(screen) {}

    std::function<void(QPointF)> onTap;
    std::function<void()> onHighlightsChange;

    bool closePopups() override;
    void tappedLocation(QPointF point) override { onTap(point); }

    void menuActionTranslate(const QString& text) override;
    void menuActionDictionary(NRBookSectionView& view, const QString& text, const QRectF& selection) override;
    void menuActionSearch(const QString& text) override;
    void menuActionBaiduBaike(const QString& text) override;
    void menuActionWikiBaike(const QString& text) override;

    void highlightsWillChange() override { onHighlightsChange(); }

    void needPresentAnnotation(const QString& content, QPointF arrowPoint) override;
    void needPresentWebPage(const QUrl& url) override;

private:
    ViewController& screen_;
    QPointer<DictionaryPopup> defView_;
    /// Where the word of the popup is selected.
    QPointer<NRBookSectionView> selecting_;
};
