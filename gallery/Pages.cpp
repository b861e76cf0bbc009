/*
 * Builds five sample screens, each filled in viewDidLoad with fixed samples or the app's own
 * pictures, so that the controls can be seen and tried. Two of them stack rows from the top
 * through a common base class, whose running position makes the order of calls the order on the
 * screen. The other three give their whole area to one view: a list, a sheet of pictures or a map.
 * Callbacks hold plain pointers to views of their own screen and so count on those views still
 * being there when they are called. The functions at the end are the way to these screens from
 * outside.
 */
#include "Pages.h"

#include "kit/screens/BSBaseViewController.h"
#include "kit/widgets/ErrorView.h"
#include "kit/widgets/KLDropDown.h"
#include "kit/widgets/KLPopUpMenuView.h"
#include "kit/widgets/PBCustomSegmentedControl.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/MapView.h"
#include "ui/controls/PageControl.h"
#include "ui/controls/ProgressView.h"
#include "ui/controls/Slider.h"
#include "ui/controls/Spinner.h"
#include "ui/controls/Switch.h"
#include "ui/controls/TextField.h"
#include "ui/controls/TextView.h"
#include "ui/controls/Toolbar.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "ui/view/PictureTable.h"
#include "ui/web/WebView.h"

using namespace std::chrono_literals;

namespace {

// What is left of the screen's width between the two side margins.
constexpr double kInnerWidth = Metric::screenWidth - 2 * Metric::margin;

/// A page whose views stand in rows, one under the other.
class Page : public BSBaseViewController {
protected:
    // Sets a caption closer to what follows than to what came before: the gap above grows from 10
    // to 12, the one below shrinks from 10 to 6.
    void addCaption(const QString& text)
    {
        top_ += 2;
        addRow({view()->add<Label>(text, Type::caption, Color::title)}, Type::caption.lineHeight);
        top_ -= 4;
    }

    void addRow(const QList<View*>& views, double height)
    {
        // The distance from one view to the next, gap included. Adding one gap to the width first
        // lets the last gap fall outside, so the row ends flush: for a width of 340, a gap of 10
        // and two views it is 175, each view is 165 wide, and the second ends at 175 + 165 = 340.
        const double each = (kInnerWidth + Metric::cardMargin) / views.size();
        for (qsizetype index = 0; index < views.size(); ++index)
            views[index]->setFrame(Metric::margin + index * each, top_, each - Metric::cardMargin, height);
        top_ += height + 10;
    }

    /// A box for a view that has a size of its own.
    View* centred(View* inner)
    {
        View* box = view()->add();
        box->addSubview(inner);
        // Centred at layout and not here, because the box has no frame until addRow gives it one.
        box->onLayout = [box, inner] { inner->setCenter(box->bounds().center()); };
        return box;
    }

private:
    // The y at which the next row starts. It moves on with each row, so rows cannot be added out
    // of order.
    double top_ = 8;
};

// Each group of rows continues where the one before it stopped. The toolbar is no row and is
// handed over separately.
class ControlsPage : public Page {
    void viewDidLoad() override
    {
        setTitle("控件");
        addButtons();
        addValues();
        addMessages();
        auto* toolbar = own<Toolbar>(Toolbar::Divider::Slash);
        toolbar->addButton(Picture::named("Date_order"), "排序", {});
        toolbar->addButton(Picture::named("wb_play"), "播放", {});
        toolbar->addButton(Picture::named("hide"), "隐藏", {})->setEnabled(false);
        setToolbar(toolbar);
    }

    void addButtons()
    {
        addCaption("按钮：主要、删除、次要、停用");
        const auto button = [this](const char* title, Button::Kind kind) { return view()->add<Button>(title, kind); };
        // Made ahead of the row so that it can be switched off first; its place comes from its
        // position in the list below.
        Button* disabled = button("下载", Button::Kind::Secondary);
        disabled->setEnabled(false);
        addRow({button("登录", Button::Kind::Primary), button("退出", Button::Kind::Destructive),
                button("下载", Button::Kind::Secondary), disabled},
               Metric::button);
    }

    void addValues()
    {
        addCaption("开关、等待、页码");
        auto* ring = new Spinner;
        ring->start({});
        auto* pages = new PageControl(Color::accent, Color::off);
        pages->setNumberOfPages(4);
        // The dots need their number before the size is fitted, since centred only moves a view
        // and does not resize it.
        pages->sizeToFit();
        // Boxed, because addRow would otherwise stretch each control to a quarter of the width.
        addRow({centred(new Switch(true)), centred(new Switch), centred(ring), centred(pages)}, 26);

        addCaption("滑块、进度、分段");
        auto* slider = new Slider;
        auto* progress = new ProgressView;
        slider->onChanged = [progress](double value) { progress->setProgress(value); };
        slider->setValue(0.6);
        // Set directly as well, so that bar and slider agree from the start whether or not
        // setValue calls onChanged.
        progress->setProgress(0.6);
        addRow({centred(slider), centred(progress)}, 26);
        auto* segments = view()->add<PBCustomSegmentedControl>();
        for (const char* title : {"笔记", "书签", "目录"})
            segments->insertSegmentWithSegmentInfo({title}, 0);
        segments->setSelectedSegmentIndex(0);
        addRow({segments}, Metric::smallButton);
    }

    void addMessages()
    {
        const auto opener = [this](const char* title, std::function<void()> open) {
            return view()->add<Button>(title, Button::Kind::Secondary, std::move(open));
        };
        const QStringList pairs{"中英互译", "中法互译", "中日互译", "中韩互译"};
        // Belongs to the frame view and has a fixed place, so it takes no room among the rows. Its
        // size is worked out from the same texts that it lists.
        auto* dropDown =
            frameView()->add<KLDropDown>(QRectF(QPointF(Metric::margin, 64), KLDropDown::sizeFor(pairs)), pairs);
        dropDown->setLastSelectdIndex(0);

        addCaption("提示");
        // The choices of both dialogs carry no action, so picking one changes nothing on the page.
        addRow({opener("提示框",
                       [this] {
                           Alert::show(this, "下载全部", "该操作需要花费较多流量，是否继续？",
                                       {{"取消", Choice::Role::Cancel}, {"确定", Choice::Role::Default}});
                       }),
                opener("操作单",
                       [this] {
                           Alert::showSheet(this, "删除这 3 个单词？",
                                            {{"删除", Choice::Role::Destructive}, {"取消", Choice::Role::Cancel}});
                       }),
                opener("下拉列表", [dropDown] { dropDown->show(); })},
               Metric::smallButton);
        addRow(
            {opener("短提示", [] { Toast::show("已添加到单词本"); }),
             opener("等待",
                    [this] {
                        displayActivity("正在加载");
                        // Nothing is really loading: the message is taken away again after two
                        // seconds.
                        MainQueue::after(this, 2s, [this] { hideTip(); });
                    }),
             opener("失败",
                    [this] {
                        const auto failed = makeScreen<BSBaseViewController>();
                        failed->setTitle("lighthouse");
                        failed->setHidesTabBar(true);
                        // The button holds a plain pointer to its screen. A shared pointer here
                        // would let the screen's own view keep it alive, and the two would never
                        // be freed.
                        failed->view()->add<ErrorView>([screen = failed.get()] { screen->goBack(); })->fillSuperview();
                        push(failed);
                    })},
            Metric::smallButton);
    }
};

class TextPage : public Page {
    void viewDidLoad() override
    {
        setTitle("文字");
        view()->setBackgroundColor(Color::card);
        addRow({view()->add<Label>("glimpse 一瞥", Type::headWord, Color::ink)}, Type::headWord.lineHeight);
        auto* cut = view()->add<Label>(QString(), Type::value, Color::secondary);
        // The range covers the first three characters, "run", and gives them their own style and
        // colour; the rest keeps the label's style.
        cut->setText("run [rʌn] n. 跑，赛跑，奔跑，奔跑的路程，趋向，流出，运转时间",
                     {{.start = 0, .length = 3, .style = Type::input.bold(), .color = Color::ink}});
        // The row takes its height from the style of the highlighted word, not from that of the
        // label.
        addRow({cut}, Type::input.lineHeight);

        addCaption("输入");
        auto* search = view()->add<TextField>();
        search->useSearchLook();
        search->setText("lighthouse 灯塔");
        auto* password = view()->add<TextField>();
        password->useSearchLook();
        password->setSecure(true);
        password->setPlaceholder("密码");
        addRow({search}, Metric::searchField);
        addRow({password}, Metric::searchField);
        auto* box = view()->add<TextView>();
        box->setBackdrop({.fill = Color::wash, .radius = Metric::cardRadius});
        box->setInsets({12, 8, 12, 8});
        box->setStyle(Type::input.withLineHeight(26));
        box->setText("The ferry leaves at seven. If you miss it, the next one sails in the afternoon. 渡轮七点开船。");
        addRow({box}, 96);

        addCaption("网页");
        auto* page = view()->add<WebView>();
        // The page is given as text, so nothing is fetched for it. Its one link has a scheme of
        // its own, and following it is answered by onLink, with a message that shows the link's
        // text.
        page->loadHtml(
            "<body style='margin:0; font:17px/26px \"Noto Serif CJK SC\"; color:#4E4C4A'>Every new word is a "
            "small <a href='link:door'>door</a> left open.</body>");
        page->onLink = [](const WebView::Link& link) { Toast::show(link.text); };
        addRow({page}, 80);
    }
};

// Lists the app's pictures by first letter, with a pull header whose refresh only waits. A
// section's number is its place in the sorted map, which ties the rows, headers and index titles
// together.
class ListPage : public BSBaseViewController, TableViewDelegate {
    void viewDidLoad() override
    {
        setTitle("列表");
        // The delegate is a private base, so the conversion has to be made here, inside the class;
        // within add it would not be allowed.
        table_ = view()->add<TableView>(static_cast<TableViewDelegate*>(this));
        table_->fillSuperview();
        pull_ = new RefreshTableHeaderView(table_, RefreshTableHeaderView::Direction::Sync);
        pull_->onTriggerRefresh = [this] {
            // Stands in for a real refresh: after one second the header is told that loading is
            // over.
            MainQueue::after(this, 1s, [this] { pull_->refreshScrollViewDataSourceDidFinishedLoading(); });
        };
        // Upper case puts both spellings of a letter in one section: "Date_order" goes under D and
        // "wb_play" under W.
        for (const QString& name : PictureTable::shared().names())
            names_[name.left(1).toUpper()].append(name);
    }

    // Steps through the map to the given place, so the section must exist. It returns a reference,
    // which lets commitDelete change the stored list itself.
    QStringList& namesIn(int section) { return *std::next(names_.begin(), section); }
    int numberOfSections(TableView&) override { return int(names_.size()); }
    int numberOfRows(TableView&, int section) override { return int(namesIn(section).size()); }
    double heightForRow(TableView&, IndexPath) override { return Metric::tallRow; }
    QString titleForHeader(TableView&, int section) override { return names_.keys()[section]; }
    QStringList sectionIndexTitles(TableView&) override { return names_.keys(); }
    bool canDeleteRow(TableView&, IndexPath) override { return true; }
    // Passes the table's scrolling on to the pull header, as the next method does with the end of
    // a drag.
    void scrollViewDidScroll(ScrollView&) override { pull_->refreshScrollViewDidScroll(); }
    void scrollViewDidEndDragging(ScrollView&, bool) override { pull_->refreshScrollViewDidEndDragging(); }

    TableViewCell* cellForRow(TableView& table, IndexPath path) override
    {
        auto* kCell = table.dequeue(TableViewCell::Style::Subtitle);
        const QString name = namesIn(path.section)[path.row];
        const QSizeF size = Picture::named(name).size();
        // Both texts are set on every call, so a cell that served another row before keeps nothing
        // of it.
        kCell->textLabel()->setText(name);
        kCell->detailTextLabel()->setText(QString("%1 × %2").arg(size.width()).arg(size.height()));
        return kCell;
    }

    void commitDelete(TableView& table, IndexPath path) override
    {
        // The name goes first, so that the row count is right when the table removes the row. A
        // section that runs empty stays in the map with no rows: the number of sections does not
        // change, and deleting the row is enough.
        namesIn(path.section).removeAt(path.row);
        table.deleteRow(path);
    }

    // Picture names by upper-case first letter. The map is sorted by key, which gives the sections
    // their order.
    QMap<QString, QStringList> names_;
    TableView* table_ = nullptr;
    RefreshTableHeaderView* pull_ = nullptr;
};

class PicturesPage : public BSBaseViewController {
    void viewDidLoad() override
    {
        constexpr int kColumns = 12;
        constexpr double kCell = Metric::screenWidth / kColumns;
        setTitle("图片");
        auto* sheet = view()->add<ScrollView>();
        sheet->fillSuperview();
        sheet->setBackgroundColor(Color::pressed);
        int index = 0;
        for (const QString& name : PictureTable::shared().names()) {
            // Drawn at their own size first, so that corners and writing shrink with them.
            auto* picture =
                sheet->content()->add<ImageView>(Picture::named(name).toImage(), ImageView::Mode::AspectFit);
            // The remainder gives the column and the whole quotient the row: picture 14 lands in
            // column 2 of row 1, counted from 0. The inset of 2 on each side leaves 4 between
            // neighbours.
            picture->setFrame(index % kColumns * kCell + 2, index / kColumns * kCell + 2, kCell - 4, kCell - 4);
            // The name is copied, as the loop's reference is gone by the time of a tap.
            picture->addGesture<TapGesture>([name] { Toast::show(name); });
            ++index;
        }
        // Here the index has become the number of pictures: 30 of them need 30 / 12 + 1 = 3 rows.
        sheet->setContentSize({sheet->width(), (index / kColumns + 1) * kCell});
    }
};

class MapPage : public BSBaseViewController {
    void viewDidLoad() override
    {
        setTitle("地图");
        auto* map = view()->add<MapView>();
        map->fillSuperview();
        map->setRegion({35, 70}, 1.2);
        // The first number of each pair is the latitude, the second the longitude, with south and
        // west negative. The function makes a new button for a pin and ignores which one it is, so
        // all look alike.
        map->setPins({{39.9, 116.4}, {51.5, -0.1}, {-33.9, 151.2}}, [](int) {
            auto* pin = new Button(Picture::named("map"), "地点");
            pin->sizeToFit();
            return pin;
        });

        auto* menu = view()->add<KLPopUpMenuView>();
        // Takes the left half of a strip at the bottom, reckoned from the size that the view has
        // now.
        menu->setFrame(0, view()->height() - Metric::inputBar, view()->width() / 2, Metric::inputBar);
        menu->setTitle("语言");
        const QStringList languages{"英语", "法语", "日语"};
        menu->setButtons(languages);
        // Keeps its own copy of the names, since the local list ends with this function, and shows
        // the chosen one as the title.
        menu->onClick = [menu, languages](int index) { menu->setTitle(languages[index]); };
    }
};

} // namespace

// The class is hidden in the unnamed namespace, so callers get the screen as its base type.
std::shared_ptr<ViewController> makeControlsPage()
{
    return makeScreen<ControlsPage>();
}

std::shared_ptr<ViewController> makeTextPage()
{
    return makeScreen<TextPage>();
}

std::shared_ptr<ViewController> makeListPage()
{
    return makeScreen<ListPage>();
}

std::shared_ptr<ViewController> makePicturesPage()
{
    return makeScreen<PicturesPage>();
}

std::shared_ptr<ViewController> makeMapPage()
{
    return makeScreen<MapPage>();
}
