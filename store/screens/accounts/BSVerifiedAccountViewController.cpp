/*
 * Runs an account's page, with a header over two tabs and a comment button that belongs to the
 * second tab. Each time the page appears it takes the follow state from the local collection, then
 * asks the server for the account's details, which fill the header, the tab titles and the follow
 * state again. `AccountFollowing` holds that state, and its callbacks repaint the header button
 * and, after an accepted change, fetch the details anew. The callbacks use the header, so they are
 * set once it exists.
 */
#include "store/accounts/BSVerifiedAccountViewController.h"

#include "core/Json.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "store/accounts/BSVerifiedAccountDetailViewController.h"
#include "store/parts/RoundedTabStrip.h"
#include "storecore/database/Collections.h"
#include "ui/controls/Button.h"
#include "ui/view/Animation.h"

namespace {
const QString kPublications = QStringLiteral("发布");
const QString kComments = QStringLiteral("互动");
constexpr Timing kBarFade{std::chrono::milliseconds(200)};
} // namespace

// The members built from `account_.bookID` rely on `account_` being declared first.
BSVerifiedAccountViewController::BSVerifiedAccountViewController(Book account)
    : account_(std::move(account)), following_(*this, account_.bookID, false), publications_(*this, account_.bookID),
      comments_(*this, account_.bookID, BSCommentCell::Page::Account)
{
    setTitle(account_.displayName);
    setTabs({{kPublications, &publications_}, {kComments, &comments_}}, Metric::cardMargin);
}

void BSVerifiedAccountViewController::viewDidLoad()
{
    TabbedPage::viewDidLoad();
    header_ = own<BSVerifiedAccountHeaderView>([this] { showDetail(); }, [this] { following_.toggle(); });
    header_->setCover(account_.coverFileURL);
    tableView()->setTableHeaderView(header_);
    addWriteBar();

    following_.onChanged = [this] {
        header_->refreshIsFaved(following_.isFollowed());
        header_->setFavEnabled(!following_.isUnderWay());
    };
    // The number of fans has changed with the server's acceptance, so the counts are fetched
    // again.
    following_.onAccepted = [this] { refreshAccountInfo(); };
}

void BSVerifiedAccountViewController::addWriteBar()
{
    writeCommentButton_ =
        view()->add<Button>("写评论", Button::Kind::Plain, [this] { comments_.didClickReplyButton(); });
    writeCommentButton_->setFrame(0, view()->height() - Metric::row, view()->width(), Metric::row);
    // The space above the bar gives way when the view's height changes, which keeps the bar at the
    // bottom.
    writeCommentButton_->autoresizing = FlexibleTop;
    writeCommentButton_->setFill(Color::bar);
    writeCommentButton_->setTitleColor(Color::accent);
    writeCommentButton_->setPicture(Picture::icon("square_pencil", 18, Color::accent));
    writeCommentButton_->addHairline(Qt::TopEdge, Color::barSeparator);
    writeCommentButton_->setHidden(true);
}

void BSVerifiedAccountViewController::viewWillAppear(bool animated)
{
    TabbedPage::viewWillAppear(animated);
    // The collection answers at once, before the server does. It also brings in a change made on
    // the detail screen, which has an `AccountFollowing` of its own. Without a login the account
    // counts as not followed.
    following_.setFollowed(DictSettings::sharedInstance().isLoggedIn() &&
                           Collections::isBookCollectedByUser(account_.bookID));
    refreshAccountInfo();
    comments_.reload();
}

void BSVerifiedAccountViewController::viewDidAppear(bool animated)
{
    TabbedPage::viewDidAppear(animated);
    DictStatistics::logBasicCarvileEventWithType(EventType::Show, "bookInfo", {}, account_.bookID);
}

void BSVerifiedAccountViewController::refreshAccountInfo()
{
    // Ends the lifetime that an earlier request was tied to, so a late answer can't overwrite a
    // newer one.
    refreshing_.renewLifetime();
    const QUrl url = BSUtils::podcastRequestUrlWithParams({{"mode", "info"}, {"id", account_.bookID}});
    StoreClient::getJson(refreshing_, url, [this](const StoreReply& reply) {
        // Without an object in the reply the header and titles keep what they show.
        if (reply.value.isObject())
            showAccountInfo(reply.value.toObject());
    });
}

void BSVerifiedAccountViewController::showAccountInfo(const QJsonObject& info)
{
    const auto count = [&info](const QString& name) { return Json::integer(info["count"][name]); };
    header_->setBackground(Json::text(info["background"]));
    header_->refreshFansCount(count("follow"));
    // A count of 12 makes the title "发布（12）".
    tabStrip()->setTitle(PublicationsPage, QString("%1（%2）").arg(kPublications).arg(count("article")));
    tabStrip()->setTitle(CommentsPage, QString("%1（%2）").arg(kComments).arg(count("comment")));
    // Ignored while a change is under way, so an answer sent before it can't flip the button back.
    following_.setFollowed(DictSettings::sharedInstance().isLoggedIn() && Json::flag(info["followed"]));
    comments_.setAccountOwner(Json::text(info["owner"]), account_.displayName);
}

void BSVerifiedAccountViewController::didClickTab(int index)
{
    const bool writes = index == CommentsPage;
    writeCommentButton_->setHidden(!writes);
    // A drag may have left the bar faded out, so it is made opaque again.
    writeCommentButton_->setAlpha(1);
    // The comments get the bar's height as extra room at the bottom, so that the last row can be
    // scrolled clear of it.
    tableView()->setContentInset({0, 0, 0, Metric::cardMargin + (writes ? Metric::row : 0)});
    changePage(index);
}

void BSVerifiedAccountViewController::showDetail()
{
    push(makeScreen<BSVerifiedAccountDetailViewController>(account_, following_.isFollowed()));
}

void BSVerifiedAccountViewController::scrollViewDidEndDragging(ScrollView&, bool willDecelerate)
{
    // If the list coasts on after the finger lifts, the bar fades out until
    // `scrollViewDidEndDecelerating` brings it back; otherwise it is shown at once.
    fadeWriteBar(willDecelerate ? 0 : 1);
}

void BSVerifiedAccountViewController::scrollViewDidEndDecelerating(ScrollView&)
{
    fadeWriteBar(1);
}

void BSVerifiedAccountViewController::fadeWriteBar(double alpha)
{
    Animation::run(this, kBarFade, [this, alpha] { writeCommentButton_->setAlpha(alpha); });
}
