#include "store/item/BSBookDetialHeaderView.h"

#include "store/parts/RatingStars.h"
#include "store/parts/StoreTexts.h"
#include "store/parts/StrikeThroughLabel.h"
#include "ui/controls/Button.h"
#include "ui/controls/ProgressView.h"
#include "ui/controls/RemoteImageView.h"

namespace {

constexpr QSizeF kSize{Metric::screenWidth - 2 * Metric::cardMargin, 128};
constexpr QRectF kCover{0, 16, 100, 100};
constexpr double kLeft = kCover.right() + 12;
constexpr double kFirstRow = 40;
constexpr double kSecondRow = 60;
constexpr double kButtonsTop = kCover.bottom() - Metric::smallButton;
constexpr double kGap = 8;
constexpr double kButtonWidth = (kSize.width() - kLeft - kGap) / 2;
constexpr double kBarWidth = kSize.width() - kLeft - Metric::touchTarget;

/// A grey caption and its dark value; nothing without a value.
void setFact(Label& label, const QString& caption, const QString& value)
{
    const QString head = caption.isEmpty() ? QString() : caption + ": ";
    label.setText(value.isEmpty() ? QString() : head + value, {{0, int(head.size()), {}, Color::secondary}});
}

/// Answers where the next label of the row may start.
double place(Label& label, double left, double top)
{
    const QSizeF room(std::max(0.0, kSize.width() - left), Type::detail.lineHeight);
    label.setFrame(left, top, label.sizeThatFits(room).width(), room.height());
    return label.frame().right();
}

} // namespace

BSBookDetialHeaderView::BSBookDetialHeaderView(BSBookDetailDownloadDelegate& delegate)
    : cover_(add<RemoteImageView>(kCover.size())), stars_(add<RatingStars>(16)),
      labelStarsNum_(add<Label>(QString(), Type::detail)), labelCount_(add<Label>(QString(), Type::detail)),
      labelUpdateTime_(add<Label>(QString(), Type::detail)),
      orgAmountText_(add<Label>("原价: ", Type::detail, Color::secondary)),
      orgAmount_(add<StrikeThroughLabel>(QString(), Type::detail, Color::text)),
      labelPress_(add<Label>(QString(), Type::detail, Color::secondary)),
      btnAction_(add<Button>(QString(), Button::Kind::Secondary, [&delegate] { delegate.didClickDownloadButton(); })),
      btnTrial_(
          add<Button>(QString(), Button::Kind::Secondary, [&delegate] { delegate.didClickTrialDownloadButton(); })),
      progressView_(add<ProgressView>()), download_(add()),
      progressLabel_(download_->add<Label>(QString(), Type::value)),
      btnPause_(download_->add<Button>(Picture::named("dict_pause_icon").tinted(Color::accent), "暂停",
                                       [&delegate] { delegate.didClickPauseButton(); }))
{
    setBackgroundColor(Color::page);
    resize(kSize);
    cover_->setFrame(kCover);
    cover_->setCornerRadius(Metric::cardRadius);
    stars_->setOrigin({kLeft, kCover.top()});
    orgAmount_->setStrikeThroughEnabled(true);
    btnAction_->setFrame(kLeft, kButtonsTop, kButtonWidth, Metric::smallButton);
    btnAction_->setPicturePlace(Button::PicturePlace::Before, 3);
    btnTrial_->setFrame(btnAction_->frame().translated(kButtonWidth + kGap, 0));

    download_->setFrame(kLeft, kButtonsTop - 8, kSize.width() - kLeft, Metric::touchTarget);
    download_->setHidden(true);
    progressLabel_->setFrame(0, 8, kBarWidth, Type::value.lineHeight);
    btnPause_->setPicture(Picture::named("dict_pause_icon").tinted(Color::off), Button::State::Disabled);
    btnPause_->setCenter({kBarWidth + Metric::touchTarget / 2, download_->height() / 2});
}

void BSBookDetialHeaderView::showFacts(const Book& book)
{
    cover_->setImageUrl(book.coverFileURL, Picture::named("default_cover.jpeg"));
    stars_->setRating(book.rateCount > 0 ? book.avgRate : RatingStars::kCount);
    labelStarsNum_->setText(QString(" (%1)").arg(std::max(0, book.rateCount)));
    setFact(*labelCount_, book.sizeName, book.sizeContent);
    setFact(*labelUpdateTime_, "更新时间", monthText(book.updateTime.isEmpty() ? book.createTime : book.updateTime));
    orgAmount_->setText(book.orgPrice.isEmpty() ? QString() : QString::number(book.orgPrice.toDouble(), 'f', 2));
    labelPress_->setText(book.press.isEmpty() ? "Kemlin教育" : book.press);
    layoutLabels();
}

void BSBookDetialHeaderView::layoutLabels()
{
    place(*labelStarsNum_, stars_->frame().right() + 2, stars_->y());
    const double countEnd = place(*labelCount_, kLeft, kFirstRow);
    place(*labelUpdateTime_, countEnd > kLeft ? countEnd + kGap : kLeft, kFirstRow);

    const bool reduced = !orgAmount_->text().isEmpty();
    orgAmountText_->setHidden(!reduced);
    orgAmount_->setHidden(!reduced);
    const double priceEnd = place(*orgAmount_, place(*orgAmountText_, kLeft, kSecondRow), kSecondRow);
    place(*labelPress_, reduced ? std::max(labelUpdateTime_->x(), priceEnd + kGap) : kLeft, kSecondRow);
}

void BSBookDetialHeaderView::showButtons(const Buttons& buttons)
{
    download_->setHidden(true);
    btnAction_->setHidden(false);
    btnAction_->setTitle(buttons.action);
    btnAction_->setEnabled(buttons.enabled);
    const Picture money = buttons.isPrice ? Picture::named("money") : Picture();
    btnAction_->setPicture(money);
    btnAction_->setPicture(money.tinted(Color::white), Button::State::Highlighted);
    btnTrial_->setHidden(buttons.second.isEmpty());
    btnTrial_->setTitle(buttons.second);
    progressView_->setHidden(buttons.progress == 0);
    progressView_->setFrame(kLeft, kButtonsTop - 8, kSize.width() - kLeft, progressView_->height());
    progressView_->setProgress(buttons.progress);
}

void BSBookDetialHeaderView::showProgress(double progress, bool canPause)
{
    btnAction_->setHidden(true);
    btnTrial_->setHidden(true);
    download_->setHidden(false);
    btnPause_->setEnabled(canPause);
    progressView_->setHidden(false);
    progressView_->setFrame(kLeft, kButtonsTop + 25, kBarWidth, progressView_->height());
    progressView_->setProgress(progress);
    // The last byte is not the end: the package is still to be unpacked.
    const int percent = std::min(int(progress * 100), 99);
    progressLabel_->setText(progress > 0 ? QString("下载中...%1%").arg(percent) : "下载中...");
}
