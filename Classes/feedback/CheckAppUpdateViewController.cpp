/*
 * Shows the running version beside the newer one handed to the constructor, adds the release note
 * as a row when there is one, and ends with a button that opens the download address. The page
 * asks the server for nothing: info_ is constant, and the rows are built once, in viewDidLoad().
 */
#include "feedback/CheckAppUpdateViewController.h"

#include "kit/Routes.h"
#include "kit/widgets/SettingsList.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Toast.h"
#include "util/AppInfo.h"

CheckAppUpdateViewController::CheckAppUpdateViewController(AppUpdateInfo info) : info_(std::move(info))
{
    setHidesTabBar(true);
}

void CheckAppUpdateViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("发现新版本");
    auto* list = view()->add<SettingsList>();
    list->fillSuperview();
    list->addGroup("版本信息");
    list->addValue("当前版本", AppInfo::version());
    list->addValue("新版本", info_.latestversion);
    if (!info_.release_note.isEmpty())
        list->addRow(makeReleaseNote());

    auto* footer = new View;
    footer->resize({view()->width(), Metric::row + 2 * Metric::margin});
    footer->add<Button>("立即更新", Button::Kind::Primary, [this] { updateNowPressed(); })
        ->setFrame(Metric::cardMargin, Metric::margin, view()->width() - 2 * Metric::cardMargin, Metric::row);
    list->setFooter(footer);
}

View* CheckAppUpdateViewController::makeReleaseNote()
{
    constexpr double kAround = 12;
    const double width = view()->width() - 2 * Metric::cardMargin;
    const double textWidth = width - 2 * Metric::margin;
    auto* row = new View;
    auto* note = row->add<Label>(info_.release_note.trimmed(), Type::meaning, Color::quiet);
    // Zero lifts the limit on lines. It is set before heightForWidth() is asked, so that the
    // height covers the whole note.
    note->setNumberOfLines(0);
    note->setFrame(Metric::margin, kAround, textWidth, note->heightForWidth(textWidth));
    // A note 60 high makes a row of 60 + 2 * 12 = 84.
    row->resize({width, note->height() + 2 * kAround});
    row->addHairline(Qt::TopEdge, Color::separator, Metric::margin);
    return row;
}

void CheckAppUpdateViewController::updateNowPressed()
{
    if (!openOutsideLink(info_.downloadurl))
        Toast::show("无法打开下载地址");
}
