/*
 * Shows twelve book pages or 108 numbered tiles in one grid, under a strip of buttons that change
 * how it turns, where it jumps, its direction and its content. The grid asks the page for counts,
 * cells, layout and borders, and reports swipes, moves and clicks back to it. Both sides meet in
 * one list of item numbers, which has to follow every move and deletion, or cells built later
 * would not match what the grid shows. A single flag chooses between book and tiles in nearly
 * every answer, so changing it calls for a reload.
 */
#include "Pages.h"

#include "grid/GridView.h"
#include "kit/screens/BSBaseViewController.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Alert.h"

namespace {

// The strip above the grid: one small button with a margin over and under it.
constexpr double kControlsHeight = Metric::smallButton + 2 * Metric::cardMargin;
constexpr int kPageCount = 12;

// The place of a title is cast to FlipPageModel, so the order here has to be that of the enum.
const QStringList kModels{"平翻", "卷页", "轻扫", "分页滚动", "自由滚动", "轻扫后由代码翻页", "连续轻扫"};
// Cast by place to PageAnimation in the same way.
const QStringList kAnimations{"无动画", "向下翻", "向下翻并回弹", "向上翻", "向后翻", "向前翻", "向后卷", "向前卷"};

/// A book or a board of tiles, in every way that a grid can turn its pages.
class GridPage : public BSBaseViewController, GridViewDataSourceProtocol, GridViewProtocol {
    void viewDidLoad() override
    {
        grid_ = view()->add<GridView>();
        grid_->setFrame(view()->bounds().adjusted(0, kControlsHeight, 0, 0));
        grid_->autoresizing = FlexibleSize;
        grid_->setBackgroundColor(Color::card);
        // Both are set before showTiles makes the first reload, which needs the data source to
        // answer.
        grid_->dataSource = this;
        grid_->gridViewDelegate = this;
        grid_->cacheCapacity = 3;

        addControl("方式", [this] { choose(kModels, [this](int model) { setModel(model); }); });
        addControl("跳页", [this] {
            choose(kAnimations, [this](int animation) {
                // Four pages on, wrapping at twelve: from page 9 it goes to (9 + 4) % 12 = 1.
                grid_->reloadDataWithPageAnimation(PageAnimation(animation), 4, (grid_->getCurPage() + 4) % kPageCount);
            });
        });
        addControl("横竖", [this] { grid_->setExtendsHorizontal(!grid_->extendsHorizontal()); });
        addControl("方块", [this] { showTiles(!tiles_); });
        // The style comes first, so that the first load already uses it.
        setModel(int(FlipPageModel::BookCurl));
        showTiles(false);
    }

    void addControl(const QString& title, std::function<void()> action)
    {
        // Each call takes the next place in the strip, 74 along: 66 for the button and 8 for the
        // gap. The third button thus starts 148 after the first.
        view()
            ->add<Button>(title, Button::Kind::Secondary, std::move(action))
            ->setFrame(Metric::margin + 74 * controlCount_++, Metric::cardMargin, 66, Metric::smallButton);
    }

    void choose(const QStringList& titles, const std::function<void(int)>& chosen)
    {
        QList<Choice> choices;
        // Copies `chosen` and the index into each choice, because the sheet answers after this
        // function has returned; references would dangle by then.
        for (int index = 0; index < titles.size(); ++index)
            choices.append({titles[index], Choice::Role::Normal, [=] { chosen(index); }});
        choices.append({"取消", Choice::Role::Cancel});
        Alert::showSheet(this, {}, choices);
    }

    void setModel(int model)
    {
        setTitle(kModels[model]);
        grid_->setFlipPageModel(FlipPageModel(model));
    }

    void showTiles(bool tiles)
    {
        tiles_ = tiles;
        // Twelve items for the book, 12 * 9 = 108 for the tiles, so both make twelve pages.
        // Numbering them afresh also undoes earlier moves and deletions.
        items_.resize(kPageCount * (tiles ? 9 : 1));
        std::iota(items_.begin(), items_.end(), 1);
        grid_->canDragging = tiles;
        grid_->reloadData();
    }

    // ---- The grid's data

    int numberOfCellsInGridView(GridView&) override { return int(items_.size()); }

    GridViewCell* gridViewCellAtIndex(GridView&, int index) override
    {
        const int item = items_[index];
        auto* cell = new GridViewCell;
        if (tiles_) {
            // The colour goes by the item's number and not its place, so a tile keeps it when
            // moved: item 5 gives 5 % 4 = 1, lilac.
            const std::array colors{Color::sky, Color::lilac, Color::done, Color::gold};
            cell->setBackdrop({.fill = colors[item % colors.size()], .radius = Metric::buttonRadius});
            cell->add<Label>(QString::number(item), Type::title, Color::white)->setAlignment(Qt::AlignCenter);
        } else {
            const QString line =
                QString("第 %1 页。拖动页角，纸就跟着卷起来；松手后，它或者翻过去，或者落回原处。").arg(item);
            cell->add<Label>(line.repeated(5), Type::sentence.withLineHeight(30), Color::ink)->setNumberOfLines(0);
        }
        return cell;
    }

    void gridViewLayoutCell(GridView&, GridViewCell& cell, int) override
    {
        const double margin = tiles_ ? 0 : 20;
        // Relies on the label being the first subview of the cell, as gridViewCellAtIndex makes
        // it. Text pages are inset by 20 on each side, while tiles are filled to the edge.
        cell.subviews().constFirst()->setFrame(cell.bounds() - QMarginsF(margin, margin, margin, margin));
        cell.subviews().constFirst()->autoresizing = FlexibleSize;
    }

    int rowCountInGridView(GridView&) override { return tiles_ ? 3 : 1; }
    int colCountInGridView(GridView&) override { return tiles_ ? 3 : 1; }
    float plotratioXInGridView(GridView&) override { return tiles_ ? 10 : 1e8; }
    float plotratioYInGridView(GridView&) override { return tiles_ ? 12 : 1e8; }

    // Tiles get a bar on all four sides, with writing only at the top and bottom; the book gets
    // none.
    View* sideViewInGridView(GridView&, Side side) override
    {
        if (!tiles_)
            return nullptr;
        auto* label = new Label(side == Side::Top      ? "长按拖动方块"
                                : side == Side::Bottom ? "点按删除方块"
                                                       : "",
                                Type::detail, Color::title);
        label->setAlignment(Qt::AlignCenter);
        label->setBackgroundColor(Color::wash);
        return label;
    }

    double thicknessOfSideViewInGridView(GridView&, Side side) override
    {
        return side == Side::Top || side == Side::Bottom ? 24 : Metric::cardMargin;
    }

    // ---- What is done to it

    void gridViewSwipe(GridView& grid, Swipe direction) override
    {
        grid.setPage(grid.getCurPage() + (direction == Swipe::Left ? 1 : -1), true);
    }

    // Keeps the numbers in the grid's new order, so that a cell built later for an index shows the
    // right tile.
    void gridViewCellMoveFromIndex(GridView&, int from, int to) override { items_.move(from, to); }

    void gridViewDidClickCellAtIndex(GridView& grid, int index) override
    {
        // In the book one cell is one page, so index + 1 is the page after the one clicked.
        if (!tiles_)
            return grid.setPage(index + 1, true);
        // The number goes before the grid is told, so that the count is already right if the grid
        // asks for it while deleting.
        items_.removeAt(index);
        grid.deleteCellAtIndexs({index}, true);
    }

    GridView* grid_ = nullptr;
    // The number shown at each place; its size is the grid's cell count.
    QList<int> items_;
    bool tiles_ = false;
    int controlCount_ = 0;
};

} // namespace

std::shared_ptr<ViewController> makeGridPage()
{
    return makeScreen<GridPage>();
}
