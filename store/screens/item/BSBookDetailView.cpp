/*
 * Stacks four titled sections in a card: screenshots, description, facts and related items. A body
 * of height 0 means that its section has no content, so filling a section comes down to giving its
 * body a height and calling doLayout(). That places the visible sections, sets the card's own
 * height and tells the delegate when it changes. The description gets its height later than the
 * rest, so its changes start a new layout of their own. Taps on pictures, links and the whole text
 * go to the delegate.
 */
#include "store/item/BSBookDetailView.h"

#include "core/Json.h"
#include "store/parts/CoverControl.h"
#include "store/parts/ForeignPage.h"
#include "store/parts/ForeignText.h"
#include "ui/controls/Label.h"
#include "ui/lists/ScrollView.h"

namespace {

constexpr double kWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kInset = 8;
constexpr double kTextWidth = kWidth - 2 * kInset;
constexpr double kTitleHeight = 28;
constexpr double kSectionGap = 12;
constexpr QSizeF kPreview{168.75, 300};
constexpr double kPreviewGap = 4;
constexpr double kTile = 80;
constexpr double kTileGap = 6;
constexpr int kMostInfoLines = 40;

ScrollView* makeStrip()
{
    auto* strip = new ScrollView(Qt::Horizontal);
    strip->showsScrollIndicator = false;
    // Height 0 marks the strip as empty until setStripContent() is called.
    strip->resize({kWidth, 0});
    return strip;
}

void setStripContent(ScrollView& strip, double right, double height)
{
    strip.resize({kWidth, height});
    strip.setContentSize({right + kInset, height});
}

} // namespace

BSBookDetailView::BSBookDetailView(BSBookDetailViewDelegate& delegate)
    : delegate_(delegate), imagesContent_(makeStrip()), webView_(new ForeignText(kTextWidth)),
      infos_(new Label(QString(), Type::value, Color::ink)), recommView_(makeStrip())
{
    setBackgroundColor(Color::card);
    setCornerRadius(Metric::cardRadius);
    addSection("应用截图", imagesContent_);
    addSection("详情介绍", webView_);
    addSection("更多信息", infos_);
    addSection("相关推荐", recommView_);
    infos_->setNumberOfLines(kMostInfoLines);

    webView_->setOrigin({kInset, 0});
    webView_->onHeightChanged = [this] { doLayout(); };
    webView_->onWholeWanted = [this] { delegate_.needViewWholeDescription(); };
    ForeignPage& page = webView_->page();
    page.onWebLink = [this](const QUrl& url) { delegate_.needViewWebPage(url); };
    page.onLoadFinished = page.onLoadFailed = [this] {
        // Reports the first finish, whether loaded or failed, even if the height did not change; a
        // delegate waiting for knowsItsHeight() would otherwise not hear of it. Later loads are
        // reported through doLayout() alone.
        if (!std::exchange(knowsItsHeight_, true))
            delegate_.contentSizeChanged();
    };
}

void BSBookDetailView::addSection(const QString& title, View* body)
{
    sections_.append({add<Label>(title, Type::value, Color::secondary), body});
    addSubview(body);
}

void BSBookDetailView::updateViewsWithBook(const Book& book)
{
    // A filled strip has a height, so a later update does not add the screenshots a second time.
    if (imagesContent_->height() == 0 && !book.previewImages.isEmpty())
        showPreviews(book.previewImages);

    QStringList lines;
    for (qsizetype line = 0; line < std::min<qsizetype>(book.infos.size(), kMostInfoLines); ++line)
        lines.append(Json::text(book.infos[line]).remove('"'));
    infos_->setText(lines.join('\n'));
    doLayout();
    // Comes after the layout, since the description reports its height through onHeightChanged,
    // which lays out the sections again.
    webView_->show(book.abstract.trimmed().isEmpty() ? "暂无介绍" : book.abstract);
}

void BSBookDetailView::showPreviews(const QStringList& urls)
{
    for (int index = 0; index < urls.size(); ++index) {
        // Pictures stand 172.75 apart: the second starts at 8 + 172.75 = 180.75 and ends at 349.5.
        const QRectF place({kInset + index * (kPreview.width() + kPreviewGap), 0}, kPreview);
        imagesContent_->content()->add<CoverControl>(place, urls[index], QString("截图 %1").arg(index + 1),
                                                     [this, index] { delegate_.needViewPreviewsAtIndex(index); });
        setStripContent(*imagesContent_, place.right(), place.height());
    }
}

void BSBookDetailView::setRecomms(const QList<BSMsgLibInfo>& items)
{
    if (recommView_->height() > 0)
        return;
    QRectF place(kInset, 0, kTile, kTile);
    for (const BSMsgLibInfo& item : items) {
        const BSMsgLibMeta meta = item.meta();
        // Skipped before the place moves on, so an item without properties leaves no gap. If every
        // item is skipped, the strip stays at height 0 and a later list may still fill it.
        if (meta.propertys().isEmpty())
            continue;
        recommView_->content()->add<CoverControl>(place, meta.coverHref(), meta.text("title"),
                                                  [this, item] { delegate_.needViewDetailForBook(item); });
        auto* title = recommView_->content()->add<Label>(meta.text("title"), Type::caption, Color::ink);
        title->setAlignment(Qt::AlignHCenter);
        title->setFrame(place.left(), kTile + 4, kTile, Type::caption.lineHeight);
        // Widened after each tile, so the content ends one inset past the last one, and the height
        // includes the title under the picture.
        setStripContent(*recommView_, place.right(), title->frame().bottom());
        place.translate(kTile + kTileGap, 0);
    }
    doLayout();
}

void BSBookDetailView::doLayout()
{
    // The facts are measured first, because the loop below reads each body's height to decide
    // whether its section is shown.
    infos_->setFrame(kInset, 0, kTextWidth, infos_->heightForWidth(kTextWidth));

    double top = 4;
    for (const auto& [title, body] : sections_) {
        const bool isEmpty = body->height() == 0;
        title->setHidden(isEmpty);
        body->setHidden(isEmpty);
        if (isEmpty)
            continue;
        title->setFrame(kInset, top, kTextWidth, kTitleHeight);
        // Just the vertical position is set; the strips keep x at 0 so that they scroll across the
        // full card, while the texts stay inset. A body 300 high in the first section starts at 4
        // + 28 = 32, and the next title at 332 + 12 = 344.
        body->setOrigin({body->x(), top + kTitleHeight});
        top = body->frame().bottom() + kSectionGap;
    }
    // The delegate hears of a layout when the total height has changed, not on every pass.
    if (top != height()) {
        resize({kWidth, top});
        delegate_.contentSizeChanged();
    }
}
