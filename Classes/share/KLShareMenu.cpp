/*
 * Lays out the share targets in a grid on a panel, slides it up over a dimmed window and starts
 * the sharer that is chosen. show() builds and raises the menu. A choice, a cancel, a dismissal
 * and the end of the owner all meet in cancelBtnPressed(), which acts once and whose animation
 * disposes of the view when it is over. The panel's userInteractionEnabled is off during both
 * slides, and closing_ tells the second from the first.
 */
#include "share/KLShareMenu.h"

#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"

using namespace std::chrono_literals;

namespace {

constexpr int kColumns = 4;
constexpr double kRowHeight = 105;
constexpr double kBelowRows = 73;
constexpr double kCancelHeight = 50;
constexpr double kIconTop = 15;
constexpr double kIcon = 60;
constexpr double kCaptionGap = 6;
constexpr double kMaskAlpha = 0.5;
constexpr Timing kRise{350ms, QEasingCurve::OutCubic};
constexpr Timing kSink{300ms};

} // namespace

KLShareMenu* KLShareMenu::show(Owner owner, const ShareItem& item)
{
    const QList<KLShareMenuItem> entries = ShareTargets::itemsOf(item.menu);
    if (entries.isEmpty())
        return nullptr;
    // A page's script may ask again and again.
    for (View* other : Window::shared()->layer(Window::Layer::Alerts)->subviews()) {
        if (auto* former = dynamic_cast<KLShareMenu*>(other))
            former->cancelBtnPressed();
    }
    auto* menu = new KLShareMenu(owner, item, entries);
    menu->rise();
    return menu;
}

double KLShareMenu::calculateHeight(qsizetype entries)
{
    // Rounds up to whole rows: 11 entries take (11 + 3) / 4 = 3 rows, so the height is 3 * 105 +
    // 73 = 388.
    return double((entries + kColumns - 1) / kColumns) * kRowHeight + kBelowRows;
}

KLShareMenu::KLShareMenu(Owner owner, ShareItem item, const QList<KLShareMenuItem>& entries)
    : owner_(owner), item_(std::move(item)), mask_(add()), panel_(add())
{
    setAccessibleRole(QAccessible::Dialog);
    Window::shared()->layer(Window::Layer::Alerts)->addSubview(this);
    fillSuperview();
    mask_->fillSuperview();
    mask_->setBackgroundColor(Color::black);
    mask_->setAlpha(0);

    panel_->setAccessibleName("分享到");
    panel_->setBackgroundColor(Color::page);
    // Starts just below the bottom edge of the window; rise() moves it up by its own height.
    panel_->setFrame(0, height(), width(), calculateHeight(entries.size()));
    for (qsizetype index = 0; index < entries.size(); ++index)
        addEntry(entries[index], index);

    auto* cancel = panel_->add<Button>("取消", Button::Kind::Plain, [this] { cancelBtnPressed(); });
    cancel->setFrame(0, panel_->height() - kCancelHeight, width(), kCancelHeight);
    cancel->setStyle(Type::title);
    cancel->setTitleColor(Color::danger);
    cancel->setFill(Color::card);
    cancel->addHairline(Qt::TopEdge, Color::pageSeparator);
}

KLShareMenu::~KLShareMenu()
{
    // The hook calls into this menu, so it must be gone before the menu is, or the owner's end
    // would reach a destroyed object.
    owner_.forget(hook_);
}

void KLShareMenu::addEntry(const KLShareMenuItem& entry, qsizetype index)
{
    auto* button = panel_->add<Button>(entry.title, Button::Kind::Plain, [this, entry] { shareItemPressed(entry); });
    button->setPicture(Picture::named(entry.imageName));
    button->setPicturePlace(Button::PicturePlace::Above, kCaptionGap);
    button->setStyle(Type::detail);
    button->setTitleColor(Color::quiet);
    const double column = width() / kColumns;
    // Integer division gives the row and the remainder the column: index 5 stands in row 1, column
    // 1, at y = 1 * 105 + 15 = 120.
    button->setFrame(double(index % kColumns) * column, double(index / kColumns) * kRowHeight + kIconTop, column,
                     kIcon + kCaptionGap + Type::detail.lineHeight);
}

void KLShareMenu::rise()
{
    Window::shared()->cancelTouch();
    Window::shared()->rootView()->endEditing();
    // The second half of a double click would choose whichever target is passing under the pointer.
    panel_->userInteractionEnabled = false;
    Animation::run(
        sliding_, kRise,
        [this] {
            mask_->setAlpha(kMaskAlpha);
            panel_->setOrigin({0, height() - panel_->height()});
        },
        [this](bool) { panel_->userInteractionEnabled = true; });
    hook_ = owner_.whenEnded([this] { cancelBtnPressed(); });
}

void KLShareMenu::cancelBtnPressed()
{
    // Several causes can come together, as when the owner ends while the panel is sinking. Only
    // the first starts the slide, so dispose() is asked for once.
    if (std::exchange(closing_, true))
        return;
    // While it sinks, keys belong to the screens again. Touches do not: they would press what lay under a target.
    isModal = false;
    panel_->userInteractionEnabled = false;
    // The rise may still be running under this lifetime, and its completion would switch the
    // panel's touches back on.
    sliding_.renewLifetime();
    Animation::run(
        sliding_, kSink,
        [this] {
            mask_->setAlpha(0);
            panel_->setOrigin({0, height()});
        },
        [this](bool) { dispose(); });
}

void KLShareMenu::shareItemPressed(const KLShareMenuItem& entry)
{
    if (closing_)
        return;
    // Closing comes first, so that if the delegate or the sharer ends the owner, the hook finds
    // the menu closing already.
    cancelBtnPressed();
    DictStatistics::logBasicEventWithType(
        EventType::Action, item_.statisName.isEmpty() ? "index_unknown_share" : item_.statisName, entry.type);
    // Taken out of the item before the call, so the copy that goes to the sharer below no longer
    // names the delegate.
    if (KLShareMenuDelegate* delegate = std::exchange(item_.delegate, nullptr))
        delegate->menuDidSelectedWithSharer(entry.sharerName);
    // Two entries can name the same sharer, one for a chat and one for the timeline; this flag is
    // what tells them apart.
    item_.isTimeline = entry.isTimeline;
    // The name comes from the same table that makeSharer() searches, so the result is not null
    // here. The menu keeps no hold on the sharer once start() returns.
    ShareTargets::makeSharer(entry.sharerName)->start(item_);
}

bool KLShareMenu::touchBegan(const Touch& touch)
{
    // Neither a tap that just misses a target nor one during a slide closes anything.
    return touch.view == panel_ || !panel_->userInteractionEnabled || DismissibleView::touchBegan(touch);
}

bool KLShareMenu::keyPressed(const QKeyEvent& key)
{
    return !closing_ && DismissibleView::keyPressed(key);
}
