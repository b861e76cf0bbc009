/*
 * Loads the categories that both sections depend on and shows either the table or state_ in its
 * place. A retry from the failure view runs requestData again, which hides that view first.
 */
#include "store/catalogue/CatalogueScreen.h"

#include "kit/widgets/StateView.h"
#include "store/parts/StoreFailure.h"

CatalogueScreen::CatalogueScreen(const QString& title, int mostCategories)
    : mostCategories_(mostCategories), state_(own<StateView>())
{
    setTitle(title);
    setHidesTabBar(true);
}

void CatalogueScreen::viewDidLoad()
{
    BSTableViewController::viewDidLoad();
    tableView()->setBackgroundColor(Color::page);
    view()->addSubview(state_);
    state_->fillSuperview();
}

bool CatalogueScreen::hasFailed() const
{
    return !state_->isHidden();
}

void CatalogueScreen::requestData()
{
    state_->setHidden(true);
    startWaiting();
    StoreClient::call(this, {"category", {{"start", 0}, {"len", mostCategories_}}}, [this](const StoreReply& reply) {
        stopWaiting();
        const auto received = Category::listFrom(reply.value, mostCategories_);
        if (!received)
            return showStoreFailure(*state_, reply, [this] { requestData(); });
        categories_ = *received;
        // Nameless categories go after the limit was applied, so fewer than mostCategories_ may
        // remain. If none do, the store counts as empty.
        categories_.removeIf([](const Category& category) { return category.name.isEmpty(); });
        if (categories_.isEmpty())
            return state_->showEmpty("tray", "书城还没有上架的资源");
        // Subclasses are told before the reload, so what they prepare from categories() is ready
        // when the table asks for cells.
        didReceiveCategories();
        tableView()->reloadData();
    });
}
