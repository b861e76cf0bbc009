#pragma once

#include "ui/screens/NavigationController.h"

class TabBar;

/// Tabs, each with a stack of its own that is made when it is first needed.
class TabBarController : public ViewController {
public:
    TabBarController();

    void addTab(const QString& title, const QString& icon, std::function<std::shared_ptr<ViewController>()> makeRoot);

    int selectedIndex() const { return selected_; }
    void setSelectedIndex(int index);
    NavigationController& stackAt(int index);
    /// Null when that tab has not been needed yet.
    ViewController* existingRootAt(int index) const;
    TabBar* tabBar() const { return bar_; }
    QString selectedTitle() const { return tabs_.at(selected_).title; }

    /// A strip that stands on the tab bar, and comes and goes with it; null takes it away. Screens give up its height
    /// at their lower end, so that it covers nothing and their rows stay where they are. It keeps its owner.
    /// `onEscape` hears of an Escape that the screen had no use for, while the strip shows.
    void setAccessory(View* accessory, std::function<void()> onEscape = {});
    double tabBarHeight() const override;

    ViewController* visibleScreen() override { return stackAt(selected_).visibleScreen(); }

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override { stackAt(selected_).beginAppearance(true, animated); }
    void viewDidAppear(bool animated) override { stackAt(selected_).endAppearance(animated); }
    void viewWillDisappear(bool animated) override { stackAt(selected_).beginAppearance(false, animated); }
    void viewDidDisappear(bool animated) override { stackAt(selected_).endAppearance(animated); }
    bool keyPressed(const QKeyEvent& key) override;
    bool hasTabBar() const override { return true; }
    void surroundingsChanged(bool animated) override;
    void willRelease() override;

    virtual void didSelectTab(int index) {}

private:
    struct Entry {
        QString title;
        std::function<std::shared_ptr<ViewController>()> makeRoot;
        std::shared_ptr<NavigationController> stack;
    };

    void placeAccessory(bool animated);

    std::vector<Entry> tabs_;
    TabBar* bar_;
    QPointer<View> accessory_;
    std::function<void()> onAccessoryEscape_;
    int selected_ = 0;
};
