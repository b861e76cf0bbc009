#include "store/item/BSSubBookCell.h"

#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/ProgressView.h"

namespace {

constexpr double kButton = 40;
constexpr double kTitleTop = 11;
constexpr double kSecondLine = 36;
constexpr double kBarWidth = 136;

struct MainButton {
    Picture picture;
    QString name;
};

MainButton mainButtonFor(DownloadStatus status, bool isEditingMode)
{
    const MainButton remove{Picture::named("dict_delete_icon"), "删除"};
    switch (status) {
    case DownloadStatus::None: break;
    case DownloadStatus::Downloading: return {Picture::named("dict_pause_icon").tinted(Color::accent), "暂停"};
    case DownloadStatus::Stopped: return {Picture::named("material_icon_down"), "继续下载"};
    case DownloadStatus::Done:
        return isEditingMode ? remove : MainButton{Picture::named("material_go").resized({16, 16}), "打开"};
    case DownloadStatus::UpdateAvailable:
        return isEditingMode ? remove : MainButton{Picture::named("material_update"), "更新"};
    }
    return {Picture::named("material_down"), "下载"};
}

} // namespace

BSSubBookCell::BSSubBookCell()
    : title_(contentView()->add<Label>(QString(), Type::value, Color::ink)),
      updateIndicator_(contentView()->add<ImageView>(Picture::named("has_update"))),
      facts_(contentView()->add<Label>(QString(), Type::detail, Color::secondary)),
      progressView_(contentView()->add<ProgressView>()),
      labelStatus_(contentView()->add<Label>(QString(), Type::detail, Color::secondary)),
      btnDown_(contentView()->add<Button>(QString(), Button::Kind::Plain, [this] { onMainButton(); })),
      btnClose_(contentView()->add<Button>(Picture::named("dict_close_icon").resized({18, 18}).tinted(Color::idle),
                                           QString(), [this] { onCancel(); })),
      separator_(addHairline(Qt::BottomEdge, Color::separator, Metric::margin))
{
    updateIndicator_->setAccessibleName("有更新");
}

void BSSubBookCell::show(const Book& part, bool isEditingMode)
{
    const DownloadStatus status = part.downloadStatus;
    const bool unfinished = status == DownloadStatus::Downloading || status == DownloadStatus::Stopped;

    title_->setText(part.displayName);
    updateIndicator_->setHidden(status != DownloadStatus::UpdateAvailable);
    const QString count = part.sizeContent.isEmpty() ? QString() : part.sizeName + "：" + part.sizeContent + "　";
    facts_->setText(count + QString("大小：%1MB").arg(double(part.bytes()) / (1 << 20), 0, 'f', 2));
    facts_->setHidden(unfinished);

    progressView_->setProgress(part.progress);
    labelStatus_->setText(status == DownloadStatus::Stopped ? "已暂停"
                          : part.isDownloadBegin            ? "下载中..."
                                                            : "等待中...");
    for (View* view : std::initializer_list<View*>{progressView_, labelStatus_, btnClose_})
        view->setHidden(!unfinished);

    const MainButton main = mainButtonFor(status, isEditingMode);
    btnDown_->setPicture(main.picture);
    btnDown_->setAccessibleName(main.name + " " + part.displayName);
    btnClose_->setAccessibleName("取消 " + part.displayName);
    setNeedsLayout();
}

void BSSubBookCell::setLast(bool isLast)
{
    separator_->setHidden(isLast);
    setCornerRadius(isLast ? Metric::cardRadius : 0, BottomLeftCorner | BottomRightCorner);
}

void BSSubBookCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    const QRectF last(width() - kButton - 4, (height() - kButton) / 2, kButton, kButton);
    btnClose_->setFrame(last);
    btnDown_->setFrame(btnClose_->isHidden() ? last : last.translated(-Metric::touchTarget, 0));

    const double badge = updateIndicator_->isHidden() ? 0 : updateIndicator_->width() + 6;
    const QSizeF room(btnDown_->frame().left() - Metric::margin - badge, Type::value.lineHeight);
    title_->setFrame(Metric::margin, kTitleTop, title_->sizeThatFits(room).width(), room.height());
    updateIndicator_->setOrigin({title_->frame().right() + 6, kTitleTop + 2});

    const double line = Type::detail.lineHeight;
    facts_->setFrame(Metric::margin, kSecondLine, last.left() - Metric::margin, line);
    progressView_->setFrame(Metric::margin, kSecondLine + 7, kBarWidth, progressView_->height());
    labelStatus_->setFrame(progressView_->frame().right() + 8, kSecondLine, 56, line);
}
