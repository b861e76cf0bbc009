/*
 * Handles taps on the page and the actions offered for selected text. A tap may be held back to
 * see whether a second follows, and then goes to onTap; its place is remembered for a moment if
 * onTap accepted it. Dictionary look-ups open a popup over the screen, the other text actions open
 * a web page, and footnotes appear in a bubble. closePopups withdraws the held tap, the popup and
 * the selection menu together.
 */
#include "reader/screen/SelectionActions.h"

#include "books/DataEngine.h"
#include "core/Percent.h"
#include "lookup/KLDictQuerier.h"
#include "reader/screen/DictionaryPopup.h"
#include "reader/section/NRBookSectionView.h"
#include "reader/section/SectionMenu.h"
#include "readerchrome/browser/CustomWebViewController.h"
#include "readerchrome/popups/CustomPopView.h"
#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "settings/Servers.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/TextView.h"
#include "ui/view/TextBlock.h"

namespace {

constexpr double kLargestFootnote = 200;
constexpr QMarginsF kAroundFootnote(30, 10, 30, 10);
constexpr double kBubbleShadow = 18;
/// From letting go to the second press. The desktop's own interval is generous, and would make every click feel slow.
constexpr std::chrono::milliseconds kSecondClick{220};
constexpr double kSamePlace = 12;
/// Whoever clicks in the place where a click has turned a page goes on turning, but only for so long.
constexpr std::chrono::seconds kPaging{1};

std::optional<KLDictWord> definitionOf(const QString& selected)
{
    // A selection may run over line breaks and hyphenation points, so white space is collapsed and
    // soft hyphens are removed before the look-up.
    return KLDictQuerier::sharedInstance().definitionOfText(selected.simplified().remove(QChar::SoftHyphen));
}

} // namespace

bool SelectionActions::closePopups()
{
    heldClick_.stop();
    // The member is cleared before the popup is disposed of, so nothing called from there finds it
    // still set. The same goes for selecting_ below.
    DictionaryPopup* popup = std::exchange(defView_, nullptr);
    if (popup)
        popup->dispose();
    if (NRBookSectionView* view = std::exchange(selecting_, nullptr))
        view->menu().close();
    // True only if a dictionary popup was open; a held tap or a selection menu does not count.
    return popup;
}

void SelectionActions::tappedLocation(QPointF point, bool mayBeDoubleClick)
{
    if (mayBeDoubleClick)
        return heldClick_.start(kSecondClick, [=, this] { tappedLocation(point, false); });
    pagingAt_ = onTap(point) ? std::optional(point) : std::nullopt;
    paging_.start(kPaging, [this] { pagingAt_.reset(); });
}

bool SelectionActions::isPagingAt(QPointF point) const
{
    // After a tap at (100, 200), a press at (108, 206) is 10 away and counts as the same place;
    // one at (109, 208) is just over 12 away and does not.
    return pagingAt_ && QLineF(*pagingAt_, point).length() < kSamePlace;
}

void SelectionActions::menuActionDictionary(NRBookSectionView& view, const QString& text, const QRectF& selection)
{
    if (defView_)
        defView_->dispose();
    // Remembered so that closePopups can close this view's menu along with the popup.
    selecting_ = &view;
    // The popup opens even when no definition is found, and then says so. It has to be added to
    // the screen before it is placed, because placeBeside measures its superview.
    defView_ = screen_.view()->add<DictionaryPopup>(definitionOf(text));
    defView_->placeBeside(screen_.view()->mapRectFromScene(selection));
}

void SelectionActions::menuActionTranslate(const QString& text)
{
    // The text is encoded because a character such as & or # would otherwise end the parameter
    // early.
    needPresentWebPage(Servers::url(Server::Dictionary, "/dp/fy?i=" + Percent::encode(text)));
}

void SelectionActions::menuActionSearch(const QString& text)
{
    needPresentWebPage(DataEngine::getSearchEngineUrlWithKeywords(text));
}

void SelectionActions::menuActionBaiduBaike(const QString& text)
{
    needPresentWebPage(DataEngine::getSearchEngineUrlWithKeywords(text, DataEngine::SearchEngine::BaiduBaike));
}

void SelectionActions::menuActionWikiBaike(const QString& text)
{
    needPresentWebPage(DataEngine::getSearchEngineUrlWithKeywords(text, DataEngine::SearchEngine::Wikipedia));
}

void SelectionActions::needPresentWebPage(const QUrl& url)
{
    CustomWebViewController::showInContext(&screen_, url);
}

void SelectionActions::needPresentAnnotation(const QString& content, const QRectF& mark)
{
    View* host = screen_.view();
    const QRectF sign = host->mapRectFromScene(mark);
    auto* bubble = new CustomPopView(host->bounds());
    bubble->frameImageView()->setPicture(skinImage("imageKdbkZhushiFrame"));
    bubble->angleImageView()->setPicture(skinImage("imageKdbkZhushiSanjiao"));
    bubble->gapToBound = -4;
    bubble->isNeedBounceAnimation = true;
    bubble->topShadowHeight = bubble->bottomShadowHeight = kBubbleShadow;

    const TextStyle style = NRFontManager::sharedManager().inCurrentFace(Type::meaning);
    auto* text = bubble->contentView()->add<TextView>();
    text->setEditable(false);
    text->setInsets({});
    text->setStyle(style);
    text->setTextColor(skinColor("colorkdnrZhushiText"));
    text->setText(content);
    text->setAccessibleName(content);
    // A text 73.4 wide gets 74 + 2 = 76, and the bubble 76 + 60 = 136 with its margins. The height
    // is measured for this width, after style, insets and text are set, and also stops at 200.
    const double width = std::min(kLargestFootnote, std::ceil(measureText(content, style).width()) + 2);
    const double height = std::min(kLargestFootnote, text->sizeThatFits({width, TextBlock::kUnlimited}).height());
    const QSizeF size = QSizeF(width, height).grownBy(kAroundFootnote);

    // The bubble goes above the mark if it fits there with both shadows: a height of 60 needs 60 +
    // 36 = 96 points over the mark. Otherwise it goes below, with its pointer reversed.
    bubble->isBottom = sign.top() >= size.height() + 2 * kBubbleShadow;
    bubble->isAngleReverse = !bubble->isBottom;
    bubble->setPopoverSize(size);
    // Below the mark the pointer is at the bubble's top, so the text starts under it; above the
    // mark only the shadow has to be cleared.
    const double top = bubble->isBottom ? kBubbleShadow : bubble->angleImageView()->height();
    text->setFrame(kAroundFootnote.left(), top + kAroundFootnote.top(), width, height);
    // The bubble points at a single point in the middle of the mark, slightly inside its edge: 4
    // below the top or 3 above the bottom.
    bubble->showInView(host, {sign.center().x(), bubble->isBottom ? sign.top() + 4 : sign.bottom() - 3, 1, 1});
}
