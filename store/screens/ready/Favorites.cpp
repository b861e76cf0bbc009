/*
 * Puts an item on the shelf at once, but takes one off only after a question.
 */
#include "storeready/Favorites.h"

#include "store/item/ItemState.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "ui/screens/Alert.h"

void actionFavorite(Owner screen, ItemState& item)
{
    if (!item.isCollected())
        return Collections::collectBook(item.libID());
    // `item` is held by reference until the dialog is answered, so it must live that long.
    BSDialogUtils::unFavBook(screen, item.bookInfo().displayName, [&item](bool deleteFiles) {
        if (deleteFiles)
            BSDownloader::sharedInstance().removeFile(item.bookInfo());
        Collections::unCollectBook(item.libID());
        item.updateModel();
    });
}

void BSDialogUtils::unFavBook(Owner owner, const QString& name, std::function<void(bool)> answered)
{
    Alert::show(owner, "取消收藏" + name, "是否在取消收藏的同时删除已下载的本地资料？",
                {{"保留", Choice::Role::Cancel, [answered] { answered(false); }},
                 {"删除", Choice::Role::Destructive, [answered] { answered(true); }}});
}

void BSDialogUtils::unFavAccount(Owner owner, const QString& name, std::function<void()> confirmed)
{
    // Here cancelling has no callback and changes nothing.
    Alert::show(owner, "取消关注" + name, {},
                {{"取消", Choice::Role::Cancel}, {"确定", Choice::Role::Default, std::move(confirmed)}});
}
