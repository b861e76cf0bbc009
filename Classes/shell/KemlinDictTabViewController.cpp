/*
 * Builds the tab bar from a fixed table and creates each tab's first screen on demand. Features
 * register makers through `setRoot`, and a tab without one gets a placeholder. The position of a
 * `Tab` in its enum doubles as the index of its stack and its bar button, which all other methods
 * rely on.
 */
#include "shell/KemlinDictTabViewController.h"

#include "kit/screens/BSBaseViewController.h"
#include "kit/widgets/StateView.h"
#include "ui/screens/TabBar.h"
#include "ui/screens/Window.h"

namespace {

struct TabLook {
    Tab tab;
    const char* title;
    const char* icon;
};

// The order must be that of `Tab`, because tabs are added in this order and later found by
// `int(tab)`: `Store` is 3 and so the fourth row.
constexpr TabLook kLooks[] = {{Tab::Dictionary, "词典", "book"},
                              {Tab::Translation, "翻译", "t_bubble"},
                              {Tab::WordBook, "单词本", "bookmark"},
                              {Tab::Store, "云图书", "cloud"},
                              {Tab::Settings, "设置", "gear_alt"}};

class ClosedTabViewController : public BSBaseViewController {
public:
    explicit ClosedTabViewController(const TabLook& look) : look_(look) {}

protected:
    void viewDidLoad() override
    {
        setTitle(look_.title);
        auto* state = view()->add<StateView>();
        state->fillSuperview();
        state->showEmpty(look_.icon, QString("%1还没有开放").arg(look_.title));
    }

private:
    TabLook look_;
};

} // namespace

KemlinDictTabViewController::KemlinDictTabViewController()
{
    for (const TabLook& look : kLooks) {
        // `roots_` is searched when the maker runs, not here, so features can register after
        // construction. The row is captured by value.
        addTab(look.title, look.icon, [this, look]() -> std::shared_ptr<ViewController> {
            return roots_.contains(look.tab) ? roots_[look.tab]() : makeScreen<ClosedTabViewController>(look);
        });
    }
}

void KemlinDictTabViewController::setRoot(Tab tab, RootMaker make)
{
    roots_[tab] = std::move(make);
}

NavigationController& KemlinDictTabViewController::gotoTab(Tab tab)
{
    // Whatever is presented lies over the tabs and would hide the newly chosen one.
    Window::shared()->dismissAll();
    setSelectedIndex(int(tab));
    return stackAt(int(tab));
}

bool KemlinDictTabViewController::isAtRest()
{
    const Window& window = *Window::shared();
    const auto showsSomething = [&](Window::Layer layer) {
        return std::ranges::any_of(window.layer(layer)->subviews(), &View::isShowing);
    };
    // Focus alone is no obstacle; only an item that accepts text input counts as typing. A pushed
    // or presented screen already fails the comparison with the stack's root.
    const QQuickItem* focused = window.activeFocusItem();
    return window.visibleScreen() == stackAt(selectedIndex()).root() && !showsSomething(Window::Layer::Overlay) &&
           !showsSomething(Window::Layer::Alerts) &&
           !(focused && focused->flags() & QQuickItem::ItemAcceptsInputMethod);
}

void KemlinDictTabViewController::setBadge(Tab tab, int count)
{
    tabBar()->setBadge(int(tab), count);
}

void KemlinDictTabViewController::setHasNews(Tab tab, bool hasNews)
{
    tabBar()->setHasNews(int(tab), hasNews);
}

void KemlinDictTabViewController::didSelectTab(int index)
{
    // Choosing a tab counts as having seen its news, so both marks are cleared.
    setBadge(Tab(index), 0);
    setHasNews(Tab(index), false);
}
