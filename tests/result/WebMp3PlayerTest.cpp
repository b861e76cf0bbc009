#include "pronounce/WebMp3Player.h"

#include "core/MainQueue.h"
#include "core/NotificationCenter.h"
#include "testsupport/TestServer.h"
#include "util/Notifications.h"

using standin::Fault;
using testing::ElementsAre;

namespace {

class Player : public testing::Test {
protected:
    Player()
    {
        NotificationCenter::observe(listening_, Notifications::kPlayMp3Success, [this] { endings_.append("played"); });
        NotificationCenter::observe(listening_, Notifications::kPlayMp3Fail, [this] { endings_.append("failed"); });
    }

    QUrl voice(const QString& word) const { return server_.url("/dictvoice?type=1&audio=" + word); }

    QString endingOf(const WebMp3Player::Audio& audio)
    {
        endings_.clear();
        player_.play(audio);
        EXPECT_THAT(endings_, ElementsAre()) << "the notice came inside the call";
        EXPECT_TRUE(waitUntil([&] { return !endings_.isEmpty(); }));
        settle();
        EXPECT_FALSE(player_.isBusy());
        return endings_.join(' ');
    }

    TestServer server_;
    WebMp3Player& player_ = WebMp3Player::sharedInstance();
    QStringList endings_;
    Lifetime listening_;
};

} // namespace

TEST_F(Player, RemembersGoodAudioOnly)
{
    for (const Fault fault : {Fault::Broken, Fault::Empty, Fault::Nonsense, Fault::ServerError}) {
        server_.fail("/dictvoice", fault, {.times = 1});
        EXPECT_EQ(endingOf(voice("cat")), "failed") << int(fault);
    }
    EXPECT_EQ(endingOf(voice("cat")), "played");
    EXPECT_EQ(server_.requests("/dictvoice").size(), 5);

    EXPECT_EQ(endingOf(voice("cat")), "played");
    EXPECT_EQ(server_.requests("/dictvoice").size(), 5);
}

TEST_F(Player, OnlyTheLastOfSeveralSoundsEnds)
{
    const QByteArray mp3 = answerOf<Http::Response>([&](auto done) { Http::get(listening_, voice("a"), done); }).body;
    server_.fail("/dictvoice", Fault::Held);
    player_.playUrl(voice("slow"));
    ASSERT_TRUE(server_.waitForRequests("/dictvoice", 2));
    player_.playData("no sound at all");
    server_.release();
    EXPECT_EQ(endingOf(mp3), "played");
    EXPECT_EQ(endingOf({}), "failed");
}

TEST_F(Player, AWishIsAnsweredOnceAndOnlyForAsLongAsItsOwnerLives)
{
    Lifetime screen;
    EXPECT_TRUE(player_.play(screen, voice("long")));
    ASSERT_TRUE(waitUntil([&] { return player_.isPlaying(); }));
    server_.fail("/dictvoice", Fault::Held);
    EXPECT_TRUE(player_.play(screen, voice("slow")));
    EXPECT_FALSE(player_.play(screen, voice("slow")));
    ASSERT_TRUE(server_.waitForRequests("/dictvoice", 2));
    screen.renewLifetime();
    EXPECT_FALSE(player_.isBusy());
    server_.release();
    server_.heal();

    EXPECT_TRUE(player_.play(screen, voice("slow")));
    ASSERT_TRUE(waitUntil([&] { return !endings_.isEmpty(); }));
    EXPECT_THAT(endings_, ElementsAre("played"));
    EXPECT_EQ(server_.requests("/dictvoice").size(), 3);
    EXPECT_TRUE(player_.play(screen, voice("slow"))) << "it has been heard, and is wanted again";
    screen.endLifetime();
    EXPECT_FALSE(player_.isBusy() || player_.play(screen, voice("slow")));
}

TEST_F(Player, SoundsThatAreCutOffAsTheyStartCrashNothing)
{
    const QByteArray mp3 = answerOf<Http::Response>([&](auto done) { Http::get(listening_, voice("a"), done); }).body;
    for (int play = 0; play < 300; ++play) {
        player_.playData(mp3);
        const auto elapsed = std::make_shared<bool>();
        MainQueue::after(listening_, std::chrono::milliseconds(play % 30), [elapsed] { *elapsed = true; });
        ASSERT_TRUE(waitUntil([&] { return *elapsed; }));
    }
    EXPECT_EQ(endingOf(mp3), "played");
}
