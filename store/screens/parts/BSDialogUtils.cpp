#include "store/parts/BSDialogUtils.h"

#include "ui/screens/Alert.h"

void BSDialogUtils::unFavBook(Owner owner, const QString& name, std::function<void(bool)> answered)
{
    Alert::show(owner, "取消收藏" + name, "是否在取消收藏的同时删除已下载的本地资料？",
                {{"保留", Choice::Role::Cancel, [answered] { answered(false); }},
                 {"删除", Choice::Role::Destructive, [answered] { answered(true); }}});
}

void BSDialogUtils::unFavAccount(Owner owner, const QString& name, std::function<void()> confirmed)
{
    Alert::show(owner, "取消关注" + name, {},
                {{"取消", Choice::Role::Cancel}, {"确定", Choice::Role::Default, std::move(confirmed)}});
}

void BSDialogUtils::showAlert(Owner owner, const QString& message, std::function<void()> confirmed)
{
    Alert::show(owner, {}, message,
                {{"取消", Choice::Role::Cancel}, {"继续", Choice::Role::Default, std::move(confirmed)}});
}
