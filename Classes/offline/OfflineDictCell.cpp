/*
 * Draws one row of the offline dictionary screen: a pack with its controls, or a download with its
 * progress. The constructor creates all the controls once; show() sets the texts and hides the
 * controls, and the calls after it bring back those that the row needs. showDownload() updates
 * texts, progress and its two buttons in place. layoutSubviews() places the controls from the
 * right and gives the texts what is left, depending on which controls are visible.
 */
#include "offline/OfflineDictCell.h"

#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/ProgressView.h"
#include "ui/controls/Switch.h"

using DownloadState = OfflineDictStore::Download::State;

namespace {

constexpr double kIconSize = 26;
constexpr QSizeF kButtonSize{60, Metric::smallButton};

QString describe(const OfflineDictStore::Download& download)
{
    // 5242880 of 20971520 bytes reads "5.0 / 20.0 MB"; the wide space parts it from the words
    // before it.
    const QString amount =
        QString("　%1 / %2 MB").arg(megabytes(download.received), megabytes(download.offer.record.size));
    switch (download.state) {
    case DownloadState::Running: return "下载中…" + amount;
    case DownloadState::Paused:
    case DownloadState::Suspended: return "已暂停" + amount;
    case DownloadState::Installing: return "正在安装…";
    case DownloadState::NetworkFailed: return "网络异常，请稍后再试";
    case DownloadState::Damaged: return "下载的文件有误，请重试";
    case DownloadState::DiskFull: return "存储空间不足，请清理后重试";
    }
    return {};
}

} // namespace

QString megabytes(qint64 bytes)
{
    // Counts 1048576 bytes to the megabyte. Anything above zero shows as 0.1 at least, so that
    // 2000 bytes do not read as "0.0".
    const double amount = double(bytes) / (1 << 20);
    return QString::number(bytes > 0 ? std::max(amount, 0.1) : 0, 'f', 1);
}

// Members are initialised in the order of the header, so card_ must stay ahead of the views that
// are added to it.
OfflineDictCell::OfflineDictCell()
    : card_(contentView()->add()), line_(card_->addHairline(Qt::TopEdge, Color::separator, Metric::margin)),
      name_(card_->add<Label>()), detail_(card_->add<Label>(QString(), Type::detail)),
      progress_(card_->add<ProgressView>()),
      check_(card_->add<ImageView>(Picture::icon("checkmark_alt", kIconSize, Color::done))),
      button_(card_->add<Button>(QString(), Button::Kind::Secondary)), switch_(card_->add<Switch>()),
      pause_(card_->add<Button>()),
      cancel_(card_->add<Button>(Picture::icon("xmark_circle", kIconSize, Color::secondary), QString())),
      delete_(card_->add<Button>(Picture::icon("trash", Metric::toolbarIcon, Color::idle), QString()))
{
    setBackgroundColor(Color::clear);
    contentView()->setBackgroundColor(Color::page);
    // The row's own highlight is made invisible, because setHighlighted() tints the card instead.
    highlightColor = Color::clear;
    card_->setBackgroundColor(Color::card);
    check_->setAccessibleName("已安装");
}

void OfflineDictCell::show(const QString& name, const QString& detail, bool warning)
{
    name_->setText(name);
    detail_->setText(detail);
    detail_->setTextColor(warning ? Color::danger : Color::secondary);
    // No control may be left over from what the cell showed before.
    for (View* view : std::initializer_list<View*>{progress_, check_, button_, switch_, pause_, cancel_, delete_})
        view->setHidden(true);
    setNeedsLayout();
}

void OfflineDictCell::showCheck()
{
    check_->setHidden(false);
}

void OfflineDictCell::showButton(const QString& title, std::function<void()> action)
{
    button_->setHidden(false);
    button_->setTitle(title);
    // Several rows can have the same title, so the spoken name includes the pack's. It is read
    // from name_, which is why show() has to come first.
    button_->setAccessibleName(title + name_->text());
    button_->onTap = std::move(action);
}

void OfflineDictCell::showSwitch(bool on, std::function<void(bool)> onChanged)
{
    switch_->setHidden(false);
    if (switch_->isOn() != on)
        switch_->setOn(on);
    switch_->setAccessibleName("使用" + name_->text());
    switch_->onChanged = std::move(onChanged);
}

void OfflineDictCell::showDelete(std::function<void()> action)
{
    delete_->setHidden(false);
    delete_->setAccessibleName("删除" + name_->text());
    delete_->onTap = std::move(action);
}

void OfflineDictCell::showDownload(const OfflineDictStore::Download& download, std::function<void()> pauseOrResume,
                                   std::function<void()> cancel)
{
    const QString& name = download.offer.record.name;
    const bool installing = download.state == DownloadState::Installing;
    const bool running = installing || download.state == DownloadState::Running;
    // What remains is NetworkFailed, Damaged and DiskFull. These turn the text red and make the
    // first button say 重试 instead of 继续.
    const bool failed =
        !running && download.state != DownloadState::Paused && download.state != DownloadState::Suspended;
    // Not through show(): a button that is hidden even for a moment loses the finger that is on it.
    name_->setText(name);
    detail_->setText(describe(download));
    detail_->setTextColor(failed ? Color::danger : Color::secondary);
    progress_->setHidden(false);
    // Divided as doubles: whole numbers would give 0 until the last byte.
    progress_->setProgress(double(download.received) / double(download.offer.record.size));

    pause_->setPicture(Picture::icon(running ? "pause_circle" : "arrow_down_circle", kIconSize, Color::accent));
    pause_->setAccessibleName((running ? "暂停" : failed ? "重试" : "继续") + name);
    pause_->onTap = std::move(pauseOrResume);
    cancel_->setAccessibleName("取消" + name);
    cancel_->onTap = std::move(cancel);
    for (Button* button : {pause_, cancel_}) {
        button->setHidden(false);
        // OfflineDictStore ignores both pause() and cancel() during an installation, so the
        // buttons stay visible but disabled.
        button->setEnabled(!installing);
    }
}

void OfflineDictCell::setPosition(bool first, bool last)
{
    // A row that is both first and last gets all four corners; one in the middle passes 0.
    card_->setCornerRadius(Metric::cardRadius, (first ? TopCorners : 0) | (last ? BottomCorners : 0));
    line_->setHidden(first);
}

void OfflineDictCell::setHighlighted(bool highlighted)
{
    TableViewCell::setHighlighted(highlighted);
    card_->setBackgroundColor(highlighted ? Color::pressed : Color::card);
}

QString OfflineDictCell::accessibleValue() const
{
    return detail_->text();
}

QString OfflineDictCell::shownText() const
{
    return name_->text();
}

void OfflineDictCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    card_->setFrame(bounds().adjusted(Metric::cardMargin, 0, -Metric::cardMargin, 0));
    const double right = card_->width() - Metric::margin;
    // `edge` is where the right side of the view goes: a width of 26 at edge 300 starts at 274.
    // The view is centred in the height of the row.
    const auto placeAtRight = [&](View* view, QSizeF size, double edge) {
        view->setFrame({{edge - size.width(), Metric::snapped((height() - size.height()) / 2)}, size});
    };
    // Hidden controls are placed too, because the steps below read their positions.
    placeAtRight(check_, {kIconSize, kIconSize}, right);
    placeAtRight(button_, kButtonSize, right);
    placeAtRight(switch_, switch_->frame().size(), right);
    placeAtRight(cancel_, {Metric::touchTarget, Metric::touchTarget}, card_->width() - 5);
    placeAtRight(pause_, {Metric::touchTarget, Metric::touchTarget}, cancel_->x());

    // The delete button stands to the left of the button if that is visible, otherwise to the left
    // of the switch.
    const double controlLeft = button_->isHidden() ? switch_->x() : button_->x();
    placeAtRight(delete_, {kIconSize, kIconSize}, controlLeft - Metric::cardMargin);

    const bool downloading = !progress_->isHidden();
    // The text ends at the leftmost control. With neither a download nor a delete button it ends
    // at button_, whose room is kept free even while it is hidden.
    const double textRight = downloading ? pause_->x() : delete_->isHidden() ? button_->x() : delete_->x();
    const double textWidth = textRight - Metric::margin - 6;
    name_->setFrame(Metric::margin, 12, textWidth, Type::row.lineHeight);
    progress_->setFrame(Metric::margin, 40, textWidth, 3);
    // The progress bar takes 40 to 43, so the second line moves from 36 down to 46 to clear it.
    detail_->setFrame(Metric::margin, downloading ? 46 : 36, textWidth + 4, Type::detail.lineHeight);
}
