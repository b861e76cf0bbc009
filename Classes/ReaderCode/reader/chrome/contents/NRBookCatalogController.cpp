#include "readerchrome/contents/NRBookCatalogController.h"

#include "books/DataEngine.h"
#include "kit/widgets/PBCustomSegmentedControl.h"
#include "kit/widgets/StateView.h"
#include "readerchrome/contents/NRBookCatalogCell.h"
#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/skin/SkinPalette.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kMargin = SkinnedCell::kMargin;
constexpr double kTitleTop = 9;
constexpr QRectF kSwitch{kMargin, 62, 280, 33};
constexpr double kListTop = 103;

NRBookCatalogDelegate nobody;

} // namespace

NRBookCatalogController::NRBookCatalogController(NRBookControllerInfoSource& infoSource,
                                                 NRBookCatalogDelegate* catalogDelegate)
    : infoSource_(infoSource), catalogDelegate_(catalogDelegate ? *catalogDelegate : nobody)
{
    setStatusBarStyle(StatusBarStyle::Hidden);
}

void NRBookCatalogController::viewDidLoad()
{
    CommonViewController::viewDidLoad();
    buildTop();

    const QRectF list = view()->bounds().adjusted(0, kListTop, 0, 0);
    tableView_ = view()->add<TableView>(static_cast<TableViewDelegate*>(this));
    tableView_->setFrame(list);
    tableView_->setSeparator(Color::clear);
    noBookmarkView_ = view()->add<StateView>();
    noBookmarkView_->setFrame(list);
    noBookmarkView_->showEmpty("bookmark", "还没有书签\n轻点页面中间，再点右上角的书签");

    buttonUpdate_ = own<Button>("本书有更新，点击更新", Button::Kind::Plain,
                                [this] { catalogDelegate_.catalogControllerUpdateButtonPressed(*this); });
    buttonUpdate_->setStyle(Type::value);
    buttonUpdate_->resize({list.width(), Metric::row});

    view()->addGesture<SwipeGesture>(SwipeGesture::Direction::Left, [this] { goBack(); });
    refreshSkin();
}

void NRBookCatalogController::buildTop()
{
    title_ = view()->add<Label>();
    title_->setAccessibleRole(QAccessible::Heading);
    buttonRefresh_ = view()->add<Button>(Picture(), "刷新",
                                         [this] { catalogDelegate_.catalogControllerUpdateButtonPressed(*this); });
    buttonContinue_ = view()->add<Button>("续读", Button::Kind::Plain, [this] { goBack(); });
    buttonContinue_->setPicturePlace(Button::PicturePlace::After, 2);
    buttonContinue_->setContentAlignment(Qt::AlignRight);
    buttonContinue_->setFrame(kSwitch.right() - 52, kTitleTop, 56, Metric::touchTarget);
    buttonRefresh_->setFrame(buttonContinue_->x() - Metric::touchTarget, kTitleTop, Metric::touchTarget,
                             Metric::touchTarget);

    segmentControl_ = view()->add<PBCustomSegmentedControl>();
    segmentControl_->setFrame(kSwitch);
    segmentControl_->insertSegmentWithSegmentInfo({.title = "目录", .style = Type::row}, int(ShowType::Contents));
    segmentControl_->insertSegmentWithSegmentInfo({.title = "书签", .style = Type::row}, int(ShowType::Bookmarks));
    segmentControl_->onChanged = [this](int index) { setShowType(ShowType(index)); };
}

void NRBookCatalogController::viewWillAppear(bool animated)
{
    CommonViewController::viewWillAppear(animated);
    const Column& entry = infoSource_.infoSourceForBookColumn();
    buttonRefresh_->setHidden(entry.isLocalColumn);
    title_->setText(entry.title);
    const double right = (entry.isLocalColumn ? buttonContinue_ : buttonRefresh_)->x() - Metric::cardMargin;
    title_->setFrame(kMargin, kTitleTop, right - kMargin, Metric::touchTarget);
    showUpdateOffer();
    setShowType(ShowType::Contents);
}

void NRBookCatalogController::showUpdateOffer()
{
    const Column& entry = infoSource_.infoSourceForBookColumn();
    const bool offered = DataEngine::getBookStatus(entry) == DataEngine::BookStatus::UpdateAvailable &&
                         DataEngine::getBookDownloadStatus(entry) == DataEngine::DownloadStatus::Downloaded;
    tableView_->setTableHeaderView(offered ? buttonUpdate_ : nullptr);
}

void NRBookCatalogController::refreshSkin()
{
    if (!isViewLoaded())
        return;
    const SkinPalette skin;
    for (View* each : std::initializer_list<View*>{view(), tableView_, noBookmarkView_})
        each->setBackgroundColor(skin.ground);
    noBookmarkView_->setAlpha(MSSettings::valueForNight() ? 0.6 : 1);
    title_->setStyle(NRFontManager::sharedManager().inCurrentFace(Type::title));
    title_->setTextColor(skinColor("colorKdbkCategoryCellTitle"));
    skin.dress(*segmentControl_);
    skin.dress(*buttonRefresh_, skinImage("imageKdnSocialRefreshButtonNormal"));
    buttonContinue_->setTitleColor(skin.accent);
    buttonContinue_->setPicture(Picture::icon("chevron_right", Metric::chevron, skin.accent));

    buttonUpdate_->setFill(skinColor("colorKdbkCategoryUpdateBackground"));
    buttonUpdate_->setBorder(skinColor("colorKdbkCategoryUpdateLine"));
    buttonUpdate_->setTitleColor(skinColor("colorKdbkCategoryUpdateText"));
    buttonUpdate_->setTitleColor(skinColor("colorKdbkCategoryUpdateTextHighlighted"), Button::State::Highlighted);
    tableView_->reloadData();
}

void NRBookCatalogController::setShowType(ShowType type)
{
    showType_ = type;
    reloadDataAndNeedJump(true);
}

void NRBookCatalogController::reloadDataAndNeedJump(bool jump)
{
    if (!isViewLoaded())
        return;
    const NRBookInfo* book = infoSource_.infoSourceForBookInfo();
    const PageLayout layout = NRBookInfo::currentLayout();
    const bool showsBookmarks = showType_ == ShowType::Bookmarks;
    rows_.clear();
    if (book && showsBookmarks)
        listBookmarks(*book, layout);
    else if (book)
        listContents(*book, layout);

    segmentControl_->setSelectedSegmentIndex(int(showType_));
    noBookmarkView_->setHidden(!showsBookmarks || !rows_.empty());
    tableView_->setHidden(!noBookmarkView_->isHidden());
    tableView_->reloadData();
    if (!jump)
        return;
    if (const auto reading = std::ranges::find(rows_, true, &Row::isBeingRead); reading != rows_.end())
        tableView_->scrollToRow({0, int(reading - rows_.begin())}, TableView::ScrollPosition::Middle);
    else if (showsBookmarks)
        tableView_->scrollToTop(false);
}

void NRBookCatalogController::listContents(const NRBookInfo& book, PageLayout layout)
{
    const Section* reading = book.originalSectionWithPageIndex(infoSource_.infoSourceForCurrentPageIndex(), layout);
    for (const Section* section : book.originalSectionsArray()) {
        if (!section->continuesLast || rows_.empty())
            rows_.push_back({*section, section->pages(layout).offset});
        rows_.back().isBeingRead |= section == reading;
    }
}

void NRBookCatalogController::listBookmarks(const NRBookInfo& book, PageLayout layout)
{
    for (const Bookmark& bookmark : book.bookmarksArrayForFontSize(layout)) {
        const Section* section = book.sectionWithSectionId(bookmark.sectionId);
        rows_.push_back({bookmark, (section ? section->pages(layout).offset : 0) + bookmark.page(layout.orientation)});
    }
}

bool NRBookCatalogController::goBack()
{
    catalogDelegate_.catalogControllerContinueButtonPressed(*this);
    return true;
}

// ---- The list

double NRBookCatalogController::heightForRow(TableView&, IndexPath path)
{
    return std::holds_alternative<Section>(rows_[path.row].place) ? NRBookCatalogCell::kHeight
                                                                  : NRBookmarkCell::kHeight;
}

TableViewCell* NRBookCatalogController::cellForRow(TableView& table, IndexPath path)
{
    const Row& row = rows_[path.row];
    if (const auto* section = std::get_if<Section>(&row.place)) {
        auto* cell = table.dequeue<NRBookCatalogCell>();
        cell->show(*section, row.page, row.isBeingRead);
        return cell;
    }
    auto* cell = table.dequeue<NRBookmarkCell>();
    cell->show(std::get<Bookmark>(row.place), row.page);
    return cell;
}

void NRBookCatalogController::didSelectRow(TableView&, IndexPath path)
{
    if (select(Row(rows_[path.row])))
        goBack();
}

bool NRBookCatalogController::select(const Row& row)
{
    if (const auto* bookmark = std::get_if<Bookmark>(&row.place))
        return catalogDelegate_.catalogControllerBookmarkSelected(*this, *bookmark);
    const NRBookInfo* book = infoSource_.infoSourceForBookInfo();
    const Section* section = book ? book->originalSectionWithSectionId(std::get<Section>(row.place).id) : nullptr;
    // A section may have been measured since the list was made, which moves every page behind it.
    const int page = section ? section->pages(NRBookInfo::currentLayout()).offset : row.page;
    return catalogDelegate_.catalogControllerPageIndexSelected(*this, page, section);
}
