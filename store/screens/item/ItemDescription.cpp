#include "store/item/ItemDescription.h"

#include "store/item/BSPreviewImagesViewController.h"
#include "store/parts/ForeignTextViewController.h"
#include "store/parts/ListEndCell.h"
#include "store/parts/StoreItem.h"
#include "store/parts/StoreVisits.h"
#include "storecore/protocol/StoreClient.h"
#include "ui/lists/TableView.h"

namespace {
constexpr qsizetype kMostRecomms = 20;
}

ItemDescription::ItemDescription(BSBaseViewController& screen, const ItemState& item) : screen_(screen), item_(item) {}

void ItemDescription::updateDetailView()
{
    if (!content_)
        return;
    content_->updateViewsWithBook(item_.bookInfo());
    content_->setRecomms(recomms_);
}

void ItemDescription::requestRecomms(Owner owner)
{
    if (!recomms_.isEmpty())
        return;
    StoreClient::call(owner, BSRequestMethodFactory::requestMethodOfRecommBooksOfBook(item_.libID()),
                      [this](const StoreReply& reply) {
                          recomms_ = BSMsgDomain(reply.value).items(kMostRecomms);
                          updateDetailView();
                      });
}

double ItemDescription::heightAt(int) const
{
    return isReady() ? content_->height() : ListEndCell::kHeight;
}

TableViewCell* ItemDescription::cellAt(TableView& table, int)
{
    if (!cell_ && item_.hasRecord()) {
        cell_ = screen_.own<TableViewCell>();
        cell_->setBackgroundColor(Color::clear);
        content_ = cell_->contentView()->add<BSBookDetailView>(static_cast<BSBookDetailViewDelegate&>(*this));
        table.keepInWindow(cell_);
        updateDetailView();
    }
    if (isReady())
        return cell_;
    auto* waiting = table.dequeue<ListEndCell>();
    waiting->showWaiting();
    return waiting;
}

void ItemDescription::contentSizeChanged()
{
    if (isReady())
        onChanged();
}

void ItemDescription::needViewPreviewsAtIndex(int index)
{
    screen_.push(makeScreen<BSPreviewImagesViewController>(item_.bookInfo().previewImages, index));
}

void ItemDescription::needViewDetailForBook(const BSMsgLibInfo& info)
{
    openStoreItem(screen_, info);
}

void ItemDescription::needViewWebPage(const QUrl& url)
{
    StoreVisits::openWebPage(screen_, url.toEncoded());
}

void ItemDescription::needViewWholeDescription()
{
    screen_.push(makeScreen<ForeignTextViewController>(item_.bookInfo().displayName, item_.bookInfo().abstract));
}
