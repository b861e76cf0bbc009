#pragma once

#include "ui/screens/TabBarController.h"

enum class Tab { Dictionary, Translation, WordBook, Store, Settings };

/// The five tabs.
class KemlinDictTabViewController : public TabBarController {
public:
    using RootMaker = std::function<std::shared_ptr<ViewController>()>;

    KemlinDictTabViewController();

    /// The root is made when the tab is first needed. A tab that is given none says that it is not open yet.
    void setRoot(Tab tab, RootMaker make);

    Tab selectedTab() const { return Tab(selectedIndex()); }
    /// Brings a tab to the front, from under whatever is presented, and answers its stack.
    NavigationController& gotoTab(Tab tab);
    /// Null when that tab has not been needed yet.
    template <class Screen>
    Screen* existingRoot(Tab tab) const
    {
        return dynamic_cast<Screen*>(existingRootAt(int(tab)));
    }

    /// Whether something unasked-for would interrupt nothing: a tab's first screen shows, with nothing over it and
    /// nothing being typed.
    bool isAtRest();

    /// Both go away when the tab is chosen.
    void setBadge(Tab tab, int count);
    void setHasNews(Tab tab, bool hasNews);

protected:
    void didSelectTab(int index) override;

private:
    std::map<Tab, RootMaker> roots_;
};
