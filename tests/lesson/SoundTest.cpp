/*
 * Checks a lesson's sound at several depths: captions as data, the player as the page and the
 * reader drive it, what really comes out of a loudspeaker, and the control by a desktop's media
 * keys. The page notes in `heard` the captions reached and the audio events, so one list shows
 * their order. Sound opens such a page, HeardSound adds a loudspeaker that tells which second of
 * the test tones is heard, and MediaKeys adds a private message bus that must be in place before
 * the app launches.
 */
#include "LessonTest.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "standin/protocols/SpeechService.h"
#include "testsupport/Loudspeaker.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusPendingCall>
#include <QDBusVariant>
#include <QProcess>

using namespace person;
using standin::SpeechService;
using namespace std::chrono_literals;

namespace {

// The app calls skipTo with the id of a caption when the sound reaches it, so ids and event names
// mix in `heard` in the order in which they came.
const QByteArray kPage = R"(<script>
    heard = []
    skipTo = id => heard.push(id)
    for (const name of ['onAudioLoad', 'onAudioComplete']) jni.on(name, () => heard.push(name))
</script>)";

class Sound : public LessonTest {
protected:
    // Numbers the captions by their place in `times`, from 0. Returns when the duration is known,
    // so a test can play or seek right away.
    void openSound(int seconds, const QStringList& times)
    {
        openPage(kPage, seconds);
        command("setAudioPath", "'audio', 'a.wav'");
        const QString list = Json::write(QJsonArray::fromStringList(times)) + ".map((time, id) => ({ id, time }))";
        command("setAudioPlayerCaption", "b(JSON.stringify(" + list + "))");
        command("showAudioPlayer");
        ASSERT_TRUE(waitUntil([&] { return player().duration() == seconds * 1s; }));
    }
};

TEST(Captions, AreFoundByTimeAndById)
{
    const Captions captions = Captions::fromJson(R"([{"id": 0, "time": "00:00.00"}, {"id": "1", "time": "00:05.50"},
                               {"id": 2, "time": "01:02.03", "text": "x"}])")
                                  .value();
    // A caption holds from its own time until the next one: 5499 ms still belongs to the first,
    // 5500 ms to the second. After the last time the last caption stays.
    EXPECT_EQ(captions.captionFromTime(5499ms), 0);
    EXPECT_EQ(captions.captionFromTime(5500ms), 1);
    EXPECT_EQ(captions.captionFromTime(100s), 2);
    // 01:02.03 is 62 seconds and 3 hundredths.
    EXPECT_EQ(captions.timeFromTimeID(2), 62030ms);
    EXPECT_FALSE(captions.timeFromTimeID(7));
    // Rejects what is not a list of objects, a time without minutes and a caption without an id.
    for (const char* bad : {"", "{}", "[1]", R"([{"id": 0, "time": "5"}])", R"([{"time": "00:05.50"}])"})
        EXPECT_FALSE(Captions::fromJson(bad)) << bad;
    // Seconds are cut, not rounded: 9.99 seconds show as 0:09.
    EXPECT_EQ(BSMp3PlayerView::timeToString(9990ms) + ' ' + BSMp3PlayerView::timeToString(612s), "0:09 10:12");
}

TEST_F(Sound, PlaysThroughItsCaptionsToOneEndAndAgainFromTheStart)
{
    openSound(3, {"00:00.00", "00:00.40"});
    // The second round shows that the sound went back to its start after the end. onAudioLoad is
    // filtered out, as it need not come in both rounds.
    for (int round = 0; round < 2; ++round) {
        tap("播放");
        waitInPage("heard.includes('onAudioComplete')");
        EXPECT_EQ(ask("heard.splice(0).filter(one => one !== 'onAudioLoad').join()"), "0,1,onAudioComplete");
        EXPECT_TRUE(sees("播放") && sees("0:00") && sees("0:03"));
        EXPECT_EQ(ask("dictIos.audioState.isPaused"), "true");
    }
}

TEST_F(Sound, GoesWhereThePageOrTheThumbSendsIt)
{
    openSound(600, {"00:00.00", "02:00.00", "07:00.50"});
    // There is no caption 7, so nothing may start.
    command("playAudio", "7");
    EXPECT_FALSE(player().isPlaying());
    command("playAudio", "2");
    // Caption 2 lies at 07:00.50, which is 420,500 ms, so the sound has run on for a moment past
    // it.
    ASSERT_TRUE(waitUntil([&] { return player().position() > 420'700ms; }));
    command("pauseAudioPlayer");
    command("getAudioState");
    EXPECT_EQ(ask("[Math.floor(dictIos.audioState.time / 60000), dictIos.audioState.isPaused].join()"), "7,true");
    command("playAudioAtTime", "2500");
    waitFor("暂停");
    ASSERT_TRUE(waitUntil([&] { return player().position() > 2700ms; }));

    waitForRest();
    const double y = player().frameInWindow().center().y();
    touchDown({140, y});
    touchMove({185, y});
    // While the thumb is held the sound rests, and the time it would go to shows in two places.
    // Letting go starts the sound from there.
    EXPECT_TRUE(!player().isPlaying() && findAll("5:00").size() == 2);
    touchUp({185, y});
    ASSERT_TRUE(waitUntil([&] { return player().position() > 300'200ms; }));
    drag({185, y}, {319, y});
    // The order tells the whole way: caption 2 by its id, 0 for 2.5 seconds, 1 for five minutes,
    // then 2 and the end when the thumb is dragged to the right edge.
    waitInPage("heard.join() === 'onAudioLoad,2,0,1,2,onAudioComplete'");
    command("dismissAudioPlayer");
    EXPECT_FALSE(sees("播放"));
}

TEST_F(Sound, PlaysOnWhenThePageIsTurnedAndStopsWhenTheLessonIsCovered)
{
    openSound(600, {});
    tap("播放");
    tap("下一页");
    waitInPage("document.title === 'text/b.html'");
    // Kept as a reference, like the page below, because reader() and player() do not work while
    // the word's screen is in front.
    BSMp3PlayerView& bar = player();
    EXPECT_TRUE(bar.isPlaying());
    WebView& page = *reader().webview();
    routes().openWord(front(), "lamp");
    EXPECT_FALSE(bar.isPlaying());
    // The covered page asks for sound itself. Its title tells when the command has ended, and the
    // player must still be silent.
    page.call(&page, "eval",
              {"Kemlin.exec('BSPageCommands.playAudioAtTime', 0).then(() => document.title = 'asked'), 0"});
    ASSERT_TRUE(waitUntil([&] { return page.title() == "asked"; }));
    EXPECT_FALSE(bar.isPlaying());
    waitUntilGone("第一课");
    tap("返回");
    tap("播放");
    waitFor("暂停");
    // Leaves while the sound is playing, which has to work as well.
    tap("返回");
    waitUntilGone("第一课");
    waitForRest();
}

TEST_F(Sound, BadFilesAndCaptionsAreNamedAndLeaveThePageStanding)
{
    openSound(60, {});
    // This file is good sound, so it can fail just for lying outside the lesson. The others are a
    // file without sound and one that does not exist.
    Files::write(folder() + "/../outside.wav", Loudspeaker::tones(60));
    Files::write(folder() + "/noise.mp3", QByteArray("no sound at all").repeated(1000));
    for (const char* path : {"../../../outside.wav", "../../noise.mp3", "gone.mp3"}) {
        command("setAudioPathInBase64", "b(" + Json::write(path) + ")");
        command("playAudioAtTime", "0");
        waitFor("音频无法播放");
        EXPECT_TRUE(waitFor("播放")->accessibleState().disabled && sees("-:-")) << path;
        command("setAudioPlayerCaption", "b('[{')");
        waitFor("字幕无法读取");
        // The message must be gone before the next round, or that round would take it for its own.
        waitUntilGone("音频无法播放");
    }
}

TEST_F(Sound, AnMp3ThatStatesNoDurationIsStartedAnywhereWhileItIsStillBeingOpened)
{
    openPage(kPage);
    // Frames of one stream can be joined.
    Files::write(
        folder() + "/long.mp3",
        SpeechService::speak("Martha did not give up.", "en-gb", SpeechService::Length::Unstated).repeated(100));
    // playAtTime follows setMp3Path at once, before the file can have been opened, so the start
    // has to be remembered until then. The file states no duration, yet the player must come to
    // one above two minutes.
    for (const auto start : {0s, 100s}) {
        player().setMp3Path(folder() + "/long.mp3");
        player().playAtTime(start);
        EXPECT_TRUE(waitUntil([&] { return player().position() > start + 200ms && player().duration() > 120s; }));
    }
}

TEST_F(OnlineLessonTest, ASoundFromTheWebIsDownloaded)
{
    launch();
    BSMp3PlayerView::playFromWeb(server.url("/dictvoice?audio=lamp"));
    EXPECT_TRUE(waitUntil([] { return QFile::exists(Paths::documents("mp3/test.mp3")); }));
}

/// What a position says need not be what is heard.
class HeardSound : public Sound {
protected:
    /// Long enough to hear when the sound begins that much later in its text.
    static constexpr auto kWait = 1500ms;
    /// In seconds, on a busy machine.
    static constexpr double kAtOnce = 4;

    // Waits after showing the player, so the press that follows comes after a long rest, when a
    // late start would be heard.
    void openLesson(const QString& name, const QByteArray& audio)
    {
        openPage(kPage);
        Files::write(folder() + '/' + name, audio);
        player().setMp3Path(folder() + '/' + name);
        command("showAudioPlayer");
        pass(kWait);
    }

    /// The second of the lesson with which the sound begins, soon after the press.
    int secondAfter(const std::function<void()>& press)
    {
        // Lets earlier sound die away, so that what is heard next belongs to the press.
        speaker_.waitForSilence();
        press();
        const Loudspeaker::Sound heard = speaker_.next();
        EXPECT_LT(heard.silence, kAtOnce);
        return heard.second;
    }

    Loudspeaker speaker_;
};

TEST_F(HeardSound, BeginsAtOnceAndWithTheRightWordHoweverLongItWaited)
{
    for (const auto length : {SpeechService::Length::Stated, SpeechService::Length::Unstated}) {
        openLesson("a.mp3", SpeechService::mp3(Loudspeaker::tones(40), length));
        EXPECT_EQ(secondAfter([] { tap("播放"); }), 0);
        player().playAtTime(20'500ms);
        ASSERT_TRUE(waitUntil([&] { return player().position() > 22'200ms; }));
        tap("暂停");
        // Paused at 22.3 seconds this is 22, and the sound has to go on within that second.
        const int paused = int(player().position() / 1s);
        pass(kWait);
        EXPECT_EQ(secondAfter([] { tap("播放"); }), paused);
        // Runs the last half second to the end, after which playing begins at 0 again.
        player().playAtTime(39'500ms);
        waitFor("播放");
        pass(kWait);
        EXPECT_EQ(secondAfter([] { tap("播放"); }), 0);
        tap("返回");
    }
}

TEST_F(HeardSound, FollowsHeadphonesAndOutlivesTheSoundServer)
{
    openLesson("a.mp3", SpeechService::mp3(Loudspeaker::tones(60), SpeechService::Length::Stated));
    EXPECT_EQ(secondAfter([] { tap("播放"); }), 0);
    speaker_.plugHeadphonesIn();
    // The sound moves to the headphones and goes on near its beginning instead of jumping ahead.
    EXPECT_LT(speaker_.next().second, 20);

    ASSERT_TRUE(waitUntil([this] { return player().position() > 2500ms; }));
    // Without its server the player must fall back to paused and keep its place for the next
    // press.
    speaker_.endServer();
    waitFor("播放");
    const int paused = int(player().position() / 1s);
    EXPECT_GE(paused, 2);
    speaker_.startServer();
    EXPECT_NEAR(secondAfter([] { tap("播放"); }), paused, 1);

    speaker_.hangServer();
    // While the server hangs, three starts and pauses pile up. Just the last may be heard
    // afterwards, and at 30: had the position run on during the wait of 1.5 seconds, it would be
    // 31.
    for (const auto start : {10s, 20s, 30s}) {
        player().playAtTime(start);
        pass(kWait);
        tap("暂停");
    }
    speaker_.hangServer(false);
    pass(kWait);
    EXPECT_EQ(secondAfter([] { tap("播放"); }), 30);
}

/// A session bus of its own, and a second connection to it that plays the desktop.
class MediaKeys : public Sound {
protected:
    // The daemon prints its address as its first line. The app finds the bus through the
    // environment, so this must be set before openSound launches it.
    void SetUp() override
    {
        daemon_.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
        ASSERT_TRUE(daemon_.waitForReadyRead());
        qputenv("DBUS_SESSION_BUS_ADDRESS", daemon_.readLine().trimmed());
        desktop_ = QDBusConnection::connectToBus(qEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS"), "desktop");
    }

    ~MediaKeys() override
    {
        daemon_.terminate();
        daemon_.waitForFinished();
    }

    // Empty as long as no player is registered on the bus, since value(0) gives an empty string
    // for an empty list.
    QString service() const
    {
        return desktop_.interface()->registeredServiceNames().value().filter("org.mpris.MediaPlayer2.").value(0);
    }

    // The app answers from the same event loop as the test, so a blocking call would wait for
    // itself. waitUntil keeps the loop running until the reply is there.
    QVariant call(const QString& method, const QVariantList& arguments = {}, const QString& interface = kPlayer)
    {
        QDBusMessage message = QDBusMessage::createMethodCall(service(), "/org/mpris/MediaPlayer2", interface, method);
        message.setArguments(arguments);
        const QDBusPendingCall reply = desktop_.asyncCall(message);
        EXPECT_TRUE(waitUntil([&] { return reply.isFinished(); }) && !reply.isError()) << method.toStdString();
        return reply.reply().arguments().value(0);
    }

    // The bus wraps a property's value in a variant of its own, which is taken off here.
    QVariant property(const QString& name)
    {
        return call("Get", {kPlayer, name}, "org.freedesktop.DBus.Properties").value<QDBusVariant>().variant();
    }

private:
    static inline const QString kPlayer = "org.mpris.MediaPlayer2.Player";

    QProcess daemon_;
    // Not connected until SetUp has the address of the bus.
    QDBusConnection desktop_{QString()};
};

TEST_F(MediaKeys, DriveTheLessonFromItsFirstSoundUntilItIsLeft)
{
    openSound(600, {"00:00.00", "02:00.00", "07:00.50"});
    // A lesson that has made no sound yet must not claim the media keys.
    EXPECT_EQ(service(), "");
    tap("播放");
    ASSERT_TRUE(waitUntil([&] { return !service().isEmpty(); }));
    const auto track = qdbus_cast<QVariantMap>(property("Metadata"));
    EXPECT_EQ(track["xesam:title"].toString() + track["xesam:album"].toString(), "第一课Kemlin云图书");
    // The length is in microseconds: 600 seconds are 600,000,000.
    EXPECT_EQ(track["mpris:length"], 600'000'000LL);
    EXPECT_EQ(property("PlaybackStatus"), "Playing");

    // Starting at caption 0, Previous has nowhere to go, two Next reach 1 and 2, the third changes
    // nothing, and Previous returns to 1. PlayPause then pauses there, just past two minutes.
    for (const char* key : {"Previous", "Next", "Next", "Next", "Previous", "PlayPause"})
        call(key);
    waitInPage("heard.join() === 'onAudioLoad,0,1,2,1'");
    EXPECT_TRUE(sees("播放"));
    EXPECT_EQ(property("PlaybackStatus"), "Paused");
    call("Seek", {-60'000'000LL});
    // A minute back from just past 2:00 is just past 1:00, so whole minutes give 1.
    EXPECT_TRUE(waitUntil([&] { return property("Position").toLongLong() / 60'000'000 == 1; }));

    call("Play");
    // Leaves in the middle of playing, and the player has to disappear from the bus.
    tap("返回");
    EXPECT_TRUE(waitUntil([&] { return service().isEmpty(); }));
}

} // namespace
