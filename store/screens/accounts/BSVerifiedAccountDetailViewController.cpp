/*
 * Shows an account's description in a scrolling page below a header with its cover, name and
 * follow button. The text view reports its height as it changes, and the scroller's content size
 * follows from that. The follow state starts from what the caller passed and changes here through
 * the button alone; `AccountFollowing` does the work and calls back to repaint it.
 */
#include "store/accounts/BSVerifiedAccountDetailViewController.h"

#include "store/accounts/AccountCover.h"
#include "store/parts/ForeignPage.h"
#include "store/parts/ForeignText.h"
#include "store/parts/ForeignTextViewController.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/lists/ScrollView.h"

namespace {
constexpr double kHeaderHeight = 98;
constexpr double kNameLeft = 98;
// The caption above runs from 98 + 12 = 110 to 136, which leaves a gap of 4 before the text at
// 140.
constexpr double kTextTop = kHeaderHeight + 42;
} // namespace

// `following_` is built from `account_.bookID`, so `account_` has to stay declared before it.
BSVerifiedAccountDetailViewController::BSVerifiedAccountDetailViewController(Book account, bool followed)
    : account_(std::move(account)), following_(*this, account_.bookID, followed)
{
    setTitle(account_.displayName);
    setHidesTabBar(true);
}

void BSVerifiedAccountDetailViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::card);
    auto* scroller = view()->add<ScrollView>();
    scroller->fillSuperview();
    addHeader(*scroller->content());

    const double textWidth = view()->width() - 2 * Metric::margin;
    scroller->content()
        ->add<Label>("功能介绍：", Type::value, Color::secondary)
        ->setFrame(Metric::margin, kHeaderHeight + 12, textWidth, 26);

    auto* text = scroller->content()->add<ForeignText>(textWidth);
    // Touches pass by the text's own page, which leaves dragging to the scroller around it.
    text->page().userInteractionEnabled = false;
    text->setOrigin({Metric::margin, kTextTop});
    text->onHeightChanged = [scroller, text] {
        scroller->setContentSize({0, text->frame().bottom() + Metric::margin});
    };
    // The whole description opens on a screen of its own when the text view asks for it.
    text->onWholeWanted = [this] {
        push(makeScreen<ForeignTextViewController>(account_.displayName, account_.abstract));
    };
    // Shown after both callbacks are in place, so that no report of the height is missed.
    text->show(account_.abstract);
}

void BSVerifiedAccountDetailViewController::addHeader(View& content)
{
    View* header = content.add();
    header->setFrame(0, 0, view()->width(), kHeaderHeight);
    header->setBackgroundColor(Color::page);

    auto* cover = header->add<AccountCover>();
    cover->setOrigin({Metric::margin, Metric::margin});
    cover->setImageUrl(account_.coverFileURL);
    header->add<Label>(account_.displayName)
        ->setFrame(kNameLeft, Metric::margin, header->width() - kNameLeft - Metric::margin, 28);

    auto* favButton = header->add<Button>(QString(), Button::Kind::Secondary, [this] { following_.toggle(); });
    favButton->setFrame(kNameLeft, 52, 80, Metric::smallButton);
    following_.onChanged = [this, favButton] {
        favButton->setTitle(AccountFollowing::buttonTitle(following_.isFollowed()));
        favButton->setEnabled(!following_.isUnderWay());
    };
    // Called once by hand: the button was made without a title and gets its first one here.
    following_.onChanged();
}
