#include "lesson/EpubReaderViewController.h"

#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "kit/browser/Links.h"
#include "kit/widgets/StateView.h"
#include "lesson/BSWebView.h"
#include "lesson/LessonBar.h"
#include "lookup/KLDictQuerier.h"
#include "pronounce/WebMp3Player.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "store/parts/DownloadedItem.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/ItemFiles.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "ui/screens/Window.h"
#include "util/DictUtils.h"
#include "util/Notifications.h"

#include <QElapsedTimer>

using namespace std::chrono_literals;

namespace {

constexpr auto kLongestWaitForCommands = 1s;
const char kSetter[] = "function kemlinSetAudioState(state) { if (window.dictIos) dictIos.audioState = state }";

/// What every page finds before its own scripts run. Blocks.
QString startScript(const QString& bookId)
{
    QJsonObject facts{{"bookId", bookId}};
    if (const auto book = BookRecords::bookInfoByID(bookId); book && book->isSubBook()) {
        QJsonArray ids;
        for (const Book& part : BookRecords::subBooksOfBook(book->fatherId)) {
            if (part.isDownloaded())
                ids.append(part.bookID);
        }
        facts["bookInfo"] = QJsonObject{{"ids", ids}, {"resultCode", "succ"}};
    }
    return DictUtils::getPluginJsWithName("pageBridgeCore") + ";Object.assign(dictIos, " + Json::write(facts) + ");" +
           kSetter;
}

} // namespace

void EpubReaderViewController::open(ViewController& from, const StoreLesson& lesson)
{
    if (NavigationController* stack = from.navigationController()) {
        const auto opener = std::dynamic_pointer_cast<BSBaseViewController>(from.shared_from_this());
        stack->push(makeScreen<EpubReaderViewController>(lesson, opener));
    }
}

EpubReaderViewController::EpubReaderViewController(StoreLesson lesson,
                                                   std::weak_ptr<BSBaseViewController> preController)
    : lesson_(std::move(lesson)), preController_(std::move(preController)), readingTime_(lesson_.bookId)
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    setStatusBarStyle(StatusBarStyle::Light);
}

// ---- The screen's life

void EpubReaderViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    webview_ = view()->add<BSWebView>();
    failure_ = view()->add<StateView>();
    failure_->setBackgroundColor(Color::page);
    failure_->setHidden(true);
    bar_ = view()->add<LessonBar>(lesson_.title, [this] { goBack(); }, [this](int step) { onPreviousOrNext(step); });
    mp3Player_ = view()->add<BSMp3PlayerView>(static_cast<BSMp3PlayerViewDelegate&>(*this), lesson_.title);
    mp3Player_->setHidden(true);
    commands_ = std::make_unique<KemlinCommandHost>(*webview_, static_cast<KemlinCommandDelegate*>(this));
    watchPage();
    viewDidLayoutSubviews();
}

void EpubReaderViewController::viewDidLayoutSubviews()
{
    mp3Player_->setOrigin({0, view()->height() - mp3Player_->height()});
    const double bottom = mp3Player_->isHidden() ? view()->height() : mp3Player_->y();
    webview_->setFrame(0, bar_->height(), view()->width(), bottom - bar_->height());
    failure_->setFrame(webview_->frame());
}

void EpubReaderViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    isInteruptted_ = false;
    if (!std::exchange(loadStarted_, true))
        loadPackage();
    else
        resumeReading();
}

void EpubReaderViewController::resumeReading()
{
    if (!package_.pages.isEmpty() && Window::shared()->isActive())
        readingTime_.readResume();
}

void EpubReaderViewController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    if (!std::exchange(hasAppeared_, true))
        reportProblem();
}

void EpubReaderViewController::registerNotifications()
{
    NotificationCenter::observe(whileActive(), Notifications::kWillResignActive,
                                [this] { readingTime_.readInterupt(); });
    NotificationCenter::observe(whileActive(), Notifications::kDidBecomeActive, [this] { resumeReading(); });
}

void EpubReaderViewController::viewWillDisappear(bool animated)
{
    BSBaseViewController::viewWillDisappear(animated);
    mp3Player_->stop();
}

void EpubReaderViewController::viewDidDisappear(bool animated)
{
    BSBaseViewController::viewDidDisappear(animated);
    isInteruptted_ ? readingTime_.readInterupt() : readingTime_.readEnd();
    openNextBook();
}

void EpubReaderViewController::willRelease()
{
    // It may be taken off the stack from under the screen that has interrupted it.
    readingTime_.readEnd();
    BSBaseViewController::willRelease();
}

void EpubReaderViewController::scrollToTop()
{
    webview_->scrollToTop();
}

// ---- The package and its pages

void EpubReaderViewController::loadPackage()
{
    const auto read = [id = lesson_.bookId] {
        QElapsedTimer clock;
        clock.start();
        const auto files = ItemFiles::of(id);
        std::pair loaded(LessonPackage::read(files ? files->folder() : QString()), startScript(id));
        DictStatistics::logBasicCarvileEventWithType(EventType::Other, "initTime", {}, id, clock.elapsed() / 1000.0);
        return loaded;
    };
    addOperation([this] { displayActivity("初始化文件..."); }, read,
                 [this](const std::pair<LessonPackage, QString>& loaded) {
                     hideTip();
                     webview_->addScript(loaded.second);
                     showPackage(loaded.first);
                 });
}

void EpubReaderViewController::showPackage(LessonPackage package)
{
    package_ = std::move(package);
    if (package_.problem == LessonPackage::Problem::None) {
        loadPage(package_.pages.first());
        if (isActive())
            resumeReading();
    } else if (hasAppeared_) {
        reportProblem();
    }
}

/// Not before the screen has slid in: the messages stand in its middle.
void EpubReaderViewController::reportProblem()
{
    switch (package_.problem) {
    case LessonPackage::Problem::None: break;
    case LessonPackage::Problem::Missing:
        if (lesson_.bookMissing)
            lesson_.bookMissing();
        displayFailed("没有找到文件");
        MainQueue::after(this, 600ms, [this] { displayFailed("请重新下载"); });
        leaveAfterMessage();
        break;
    case LessonPackage::Problem::NoPackageFile:
        Alert::show(this, {}, "资源不完整，请重新下载",
                    {{"确定", Choice::Role::Default, [this] { dissmissSelfAnimated(); }}});
        break;
    case LessonPackage::Problem::Unreadable:
        displayFailed("解析文件失败");
        leaveAfterMessage();
        break;
    }
}

void EpubReaderViewController::leaveAfterMessage()
{
    MainQueue::after(this, 1s, [this] { dissmissSelfAnimated(); });
}

void EpubReaderViewController::onPreviousOrNext(int step)
{
    if (pageNumber_ + step < 0 || pageNumber_ + step >= package_.pages.size())
        return;
    pageNumber_ += step;
    loadPage(package_.pages[pageNumber_]);
}

void EpubReaderViewController::loadPage(const QString& file, const QString& rest)
{
    if (!file.isEmpty() && file != package_.pages[pageNumber_] && package_.pages.contains(file))
        pageNumber_ = int(package_.pages.indexOf(file));
    bar_->showPage(pageNumber_, int(package_.pages.size()));
    pendingTurn_ = [=, this] {
        pagesPath_ = file;
        webview_->loadFile(package_.folder, file, rest);
    };
    // What the page still has to send, such as an answer to be stored, would go with it.
    if (pageHasCommands_ && webview_->isLoaded())
        MainQueue::after(webview_->currentPage(), kLongestWaitForCommands, [this] { finishTurn(); });
    else
        finishTurn();
}

void EpubReaderViewController::finishTurn()
{
    pageHasCommands_ = false;
    if (const auto turn = std::exchange(pendingTurn_, {}))
        turn();
}

void EpubReaderViewController::watchPage()
{
    webview_->setPageColor(Color::card);
    webview_->onLoadStarted = [this] {
        lastCaptionId_ = -1;
        failure_->setHidden(true);
    };
    webview_->onLoadFailed = [this] {
        const QString help = webview_->showsOwnPage() ? "课程的文件不完整，请重新下载" : "请检查网络是否连接";
        failure_->showFailure("这一页无法显示", help, [this] { webview_->reload(); });
        failure_->setHidden(false);
    };
    webview_->onMessage = [this](const QString& name, const QJsonValue& value) {
        if (name == "command")
            pageHasCommands_ = commands_->take({value.toString(), false});
        else if (name == "idle")
            finishTurn();
    };
    webview_->onLink = [this](const WebView::Link& link) {
        // Without a tap, a foreign page could open a screen again each time that it is left.
        const bool isWanted = link.tapped || webview_->showsOwnPage() || Servers::isOwn(webview_->url());
        if (commands_->take(link) || !link.isFromPage || !isWanted)
            return;
        // A frame that would show the web stays empty, and does not take the lesson's place.
        const LessonLink wanted = LessonLink::parse(link.text);
        if (wanted.kind != LessonLink::Kind::Web || link.tapped || !link.isFromFrame)
            followLink(wanted, link.tapped);
    };
    webview_->onFileWanted = [this](const QString& file, const QString& rest) {
        if (QFileInfo(file).fileName() != "undefined")
            loadPage(file, rest);
    };
    webview_->shouldLoad = [this](const QUrl& url, bool tapped) {
        const LessonLink link = LessonLink::parse(url.toString(QUrl::FullyEncoded));
        if (tapped)
            followLink(link, true);
        return !tapped && link.kind == LessonLink::Kind::Web;
    };
}

// ---- Links

void EpubReaderViewController::followLink(const LessonLink& link, bool tapped)
{
    // A page that is out of sight opens nothing.
    if (!isActive())
        return;
    using enum LessonLink::Kind;
    switch (link.kind) {
    case SpeakBritish:
    case SpeakAmerican: pronounce(link); break;
    case Back: dissmissSelfAnimated(); break;
    case Query:
    case Dictionary:
        if (routes().openWord)
            routes().openWord(*this, link.value);
        isInteruptted_ = link.kind == Query && !isActive();
        break;
    case Feedback:
        if (routes().openFeedback)
            routes().openFeedback(*this);
        isInteruptted_ = !isActive();
        break;
    case Web:
        if (tapped)
            Links::openInSafari(link.value);
        else
            webview_->loadUrl(QUrl(link.value));
        break;
    case File:
        if (const QString file = LessonPackage::resolve(pagesPath_, link.value); !file.isEmpty())
            loadPage(file, link.rest);
        break;
    case None: break;
    }
}

void EpubReaderViewController::pronounce(const LessonLink& link)
{
    const auto find = [link] {
        const KLDictQuerier& querier = KLDictQuerier::sharedInstance();
        return link.kind == LessonLink::Kind::SpeakBritish ? querier.getUkAccentOfWord(link.value)
                                                           : querier.getUsAccentOfWord(link.value);
    };
    addOperation([] { Toast::show("正在发音"); }, find,
                 [this](const Accent& accent) { WebMp3Player::sharedInstance().play(whileActive(), accent); });
}

// ---- The pages' commands

void EpubReaderViewController::showMp3Player()
{
    mp3Player_->setHidden(false);
    viewDidLayoutSubviews();
}

void EpubReaderViewController::dismissMp3Player()
{
    mp3Player_->setHidden(true);
    viewDidLayoutSubviews();
}

// A page runs on under other screens, and while it slides away. It starts no sound then.

void EpubReaderViewController::playMp3()
{
    if (isActive())
        mp3Player_->play();
}

void EpubReaderViewController::playAtTimeId(int timeId)
{
    if (isActive())
        mp3Player_->playAtCaption(timeId);
}

void EpubReaderViewController::playAudioAtTime(double seconds)
{
    if (isActive())
        mp3Player_->playAtTime(BSMp3PlayerView::Time(qRound64(seconds * 1000)));
}

void EpubReaderViewController::pauseMp3()
{
    mp3Player_->pause();
}

void EpubReaderViewController::setCaption(const QString& json)
{
    const auto captions = Captions::fromJson(json);
    mp3Player_->setCaptions(captions.value_or(Captions()));
    if (!captions)
        commandFailed("字幕无法读取");
}

void EpubReaderViewController::setAudioPath(const QString& path)
{
    const QString file = LessonPackage::resolve(pagesPath_, path);
    mp3Player_->setMp3Path(file.isEmpty() ? file : package_.folder + '/' + file);
    webview_->call(this, "jni.fire", {"onAudioLoad"});
}

void EpubReaderViewController::updateAudioState()
{
    webview_->call(this, "kemlinSetAudioState", {mp3Player_->audioState()});
}

void EpubReaderViewController::openBook(const QString& bookId)
{
    if (!isActive())
        return;
    bookToOpen_ = bookId;
    dissmissSelfAnimated();
}

void EpubReaderViewController::openNextBook()
{
    const auto opener = preController_.lock();
    if (!opener || bookToOpen_.isEmpty())
        return;
    opener->addLowOperation([id = std::exchange(bookToOpen_, {})] { return BookRecords::bookInfoByID(id); },
                            [from = opener.get()](const std::optional<Book>& book) {
                                if (book && book->isDownloaded())
                                    openDownloadedItem(*from, *book);
                            });
}

void EpubReaderViewController::commandFailed(const QString& reason)
{
    if (isActive())
        Toast::show(reason, Toast::kLasting);
}

// ---- The audio bar

void EpubReaderViewController::gotoCaption(int id)
{
    if (std::exchange(lastCaptionId_, id) != id)
        webview_->call(this, "kemlinAnswer", {"skipTo", QJsonArray{id}});
}

void EpubReaderViewController::endAudio()
{
    lastCaptionId_ = -1;
    webview_->call(this, "jni.fire", {"onAudioComplete"});
}
