#include "translate/TransGuideBar.h"

#include "core/NotificationCenter.h"
#include "core/Setting.h"
#include "kit/Routes.h"
#include "lookup/OfflineDictManager.h"
#include "settings/Servers.h"
#include "ui/controls/Button.h"
#include "util/Notifications.h"

namespace {

constexpr double kHeight = 36;

const Setting<bool> answered("FirstUseTrans");

bool needShowDownloadGuide()
{
    return !answered() && Servers::isConfigured() && routes().openOfflineDictionaries &&
           OfflineDictManager::sharedManager().transDataInfo().empty();
}

} // namespace

TransGuideBar::TransGuideBar()
{
    resize({Metric::screenWidth, kHeight});
    setBackgroundColor(Color::dark);
    setHidden(true);

    auto* close = add<Button>(Picture::named("trans_data_guide_close"), "关闭提示", [this] { dismissForGood(); });
    close->setFrame(width() - kHeight - 3, 0, kHeight, kHeight);

    auto* follow = add<Button>("下载离线翻译包，不用联网也能轻松翻译", Button::Kind::Plain, [this] {
        dismissForGood();
        routes().openOfflineDictionaries();
    });
    follow->setStyle(Type::caption);
    follow->setTitleColor(Color::white);
    follow->setContentAlignment(Qt::AlignLeft);
    follow->setContentInsets({Metric::margin, 0, 0, 0});
    follow->setFrame(0, 0, close->x(), kHeight);

    NotificationCenter::observe(this, Notifications::kOfflineDictsChanged, [this] {
        if (!needShowDownloadGuide())
            setHidden(true);
    });
}

void TransGuideBar::showOfflineTransGuide()
{
    setHidden(!needShowDownloadGuide());
}

void TransGuideBar::dismissForGood()
{
    answered.set(true);
    setHidden(true);
}
