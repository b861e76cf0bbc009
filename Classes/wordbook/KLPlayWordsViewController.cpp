#include "wordbook/KLPlayWordsViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Setting.h"
#include "kit/Routes.h"
#include "lookup/KLDictQuerier.h"
#include "pronounce/WebMp3Player.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Toolbar.h"
#include "ui/screens/Toast.h"
#include "ui/view/ScreenReader.h"
#include "wordbook/WordCardView.h"

#include <QKeyEvent>
#include <QRandomGenerator>

namespace {

using namespace std::chrono_literals;
using Mode = KLPlayWordsViewController::Mode;

const Setting<bool> loops{"card_view_loop"};
const Setting<bool> shuffles{"card_view_shuffle"};
const Setting<bool> showsDefinitionAtOnce{"card_view_def"};
const Setting<int> storedInterval{"card_view_interval"};

constexpr auto kControlsStay = 3s;
constexpr double kBarHeight = 44;
constexpr double kReviewBarHeight = 55;

int secondsPerWord()
{
    return storedInterval() == 3 || storedInterval() == 10 ? storedInterval() : 5;
}

void chooseNextInterval()
{
    storedInterval.set(secondsPerWord() == 5 ? 10 : secondsPerWord() == 10 ? 3 : 5);
}

QString titleOf(Mode mode)
{
    switch (mode) {
    case Mode::Playing: return "正在播放单词";
    case Mode::Paused: return "暂停播放单词";
    case Mode::Review: return "复习单词";
    default: return "单词释义";
    }
}

WordCardView::Definition definitionIn(Mode mode)
{
    using enum WordCardView::Definition;
    switch (mode) {
    case Mode::Playing: return showsDefinitionAtOnce() ? Shown : Hidden;
    case Mode::Paused: return showsDefinitionAtOnce() ? Shown : OnRequest;
    case Mode::Review: return OnRequest;
    default: return Shown;
    }
}

} // namespace

KLPlayWordsViewController::KLPlayWordsViewController(QList<WordEntry> words, qsizetype startIndex, Mode mode)
    : words_(std::move(words)), index_(startIndex), mode_(mode)
{
    setHidesTabBar(true);
}

void KLPlayWordsViewController::updateWordList(const QList<WordEntry>& words)
{
    if (mode_ == Mode::Review || words.size() < words_.size() || !words.contains(words_[index_]))
        return;
    index_ = words.indexOf(words_[index_]);
    words_ = words;
    if (isViewLoaded())
        updateAllButtons();
}

void KLPlayWordsViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    indexLabel_ = view()->add<Label>(QString(), Type::detail, Color::idle);
    card_ = view()->add<WordCardView>([this] { gotoDict(); }, [this] { asyncPronounce(); });
    buildBars();
}

void KLPlayWordsViewController::buildBars()
{
    const auto flip = [this](const Setting<bool>& setting) {
        setting.set(!setting());
        updateAllButtons();
    };
    settingsBar_ = view()->add<Toolbar>();
    settingsBar_->addHairline(Qt::BottomEdge, Color::barSeparator);
    loopButton_ = settingsBar_->addButton({}, "循环", [flip] { flip(loops); });
    intervalButton_ = settingsBar_->addButton({}, "间隔", [this] {
        chooseNextInterval();
        updateAllButtons();
    });
    definitionButton_ = settingsBar_->addButton({}, "显示", [this, flip] {
        flip(showsDefinitionAtOnce);
        updateWordCard();
    });
    shuffleButton_ = settingsBar_->addButton({}, "随机", [flip] { flip(shuffles); });
    for (Button* button : {loopButton_, intervalButton_, definitionButton_, shuffleButton_}) {
        button->setStyle(Type::value);
        button->setPicturePlace(Button::PicturePlace::Before, 4);
    }

    bottomBar_ = own<Toolbar>();
    bottomBar_->resize({Metric::screenWidth, kBarHeight});
    previousButton_ = bottomBar_->addButton(Toolbar::icon("wb_play_prev"), "前一个", [this] { move(-1); });
    playButton_ = bottomBar_->addButton({}, "播放", [this] { playPause(); });
    nextButton_ = bottomBar_->addButton(Toolbar::icon("wb_play_next"), "后一个", [this] { move(1); });

    reviewBar_ = own<Toolbar>(Toolbar::Divider::Line);
    reviewBar_->resize({Metric::screenWidth, kReviewBarHeight});
    reviewBar_->addButton(Picture::named("icon_no_remember"), "没记住", [this] { move(1); });
    reviewBar_->addButton(Picture::named("icon_remember"), "记住了", [this] { remWord(); });
}

void KLPlayWordsViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    if (!words_.isEmpty())
        changeMode(mode_);
}

void KLPlayWordsViewController::viewWillDisappear(bool animated)
{
    BSBaseViewController::viewWillDisappear(animated);
    stopTimers();
    pronunciation_.renewLifetime();
}

void KLPlayWordsViewController::viewDidLayoutSubviews()
{
    const double width = view()->width();
    double top = isNavigationBarHidden() ? Metric::statusBar : 0;
    settingsBar_->setFrame(0, top, width, kBarHeight);
    if (!settingsBar_->isHidden())
        top += kBarHeight;
    indexLabel_->setFrame(22, top + 5, width - 44, 22);
    card_->setFrame(QRectF(QPointF(10, top + 27), QPointF(width - 10, view()->height() - 10)));
}

void KLPlayWordsViewController::changeMode(Mode mode)
{
    mode_ = mode;
    stopTimers();
    setTitle(titleOf(mode));
    showControls(mode != Mode::Playing);
    updateWordCard();
    if (mode == Mode::Playing)
        startNextWordTimer();
}

void KLPlayWordsViewController::showControls(bool shown)
{
    const bool animated = view()->isShowing();
    settingsBar_->setHidden(!shown || !isSlideShow());
    setNavigationBarHidden(!shown, animated);
    setToolbar(!shown ? nullptr : mode_ == Mode::Review ? reviewBar_ : bottomBar_, animated);
    view()->setNeedsLayout();
}

void KLPlayWordsViewController::updateAllButtons()
{
    indexLabel_->setText(mode_ == Mode::Review ? QStringLiteral("还剩%1个单词").arg(words_.size())
                                               : QStringLiteral("%1/%2").arg(index_ + 1).arg(words_.size()));
    previousButton_->setEnabled(canMove(-1));
    nextButton_->setEnabled(canMove(1));
    playButton_->setTitle(mode_ == Mode::Playing ? "暂停" : "播放");
    playButton_->setPicture(Toolbar::icon(mode_ == Mode::Playing ? "wb_pause_icon" : "wb_play"));

    loopButton_->setPicture(Toolbar::icon(loops() ? "material_reread" : "material_reread_disable"));
    loopButton_->setSelected(loops());
    shuffleButton_->setPicture(Toolbar::icon(shuffles() ? "woodbook_icon_repeat" : "woodbook_icon_repeat_disable"));
    shuffleButton_->setSelected(shuffles());
    intervalButton_->setPicture(Toolbar::icon(QStringLiteral("woodbook_icon_%1").arg(secondsPerWord())));
    definitionButton_->setTitle(showsDefinitionAtOnce() ? "显示" : "隐藏");
    definitionButton_->setPicture(Toolbar::icon(showsDefinitionAtOnce() ? "display" : "hide"));
}

void KLPlayWordsViewController::showOtherWord()
{
    pronunciation_.renewLifetime();
    updateWordCard();
}

void KLPlayWordsViewController::updateWordCard()
{
    card_->setEntry(words_[index_], definitionIn(mode_));
    updateAllButtons();
}

void KLPlayWordsViewController::showReviewDone()
{
    indexLabel_->setHidden(true);
    card_->setHidden(true);
    setToolbar(nullptr);
    auto* medal = view()->add<ImageView>(Picture::named("review_welldone"));
    medal->setCenter({view()->width() / 2, 200});
    medal->setAccessibleName("复习完成");
    medal->setAccessibleRole(QAccessible::Graphic);
    ScreenReader::moveTo(*medal);
}

bool KLPlayWordsViewController::canMove(int step) const
{
    const bool endless = mode_ == Mode::Review || (isSlideShow() && (loops() || shuffles()));
    return !words_.isEmpty() && (endless || (index_ + step >= 0 && index_ + step < words_.size()));
}

void KLPlayWordsViewController::move(int step)
{
    if (!canMove(step))
        return;
    const qsizetype count = words_.size();
    if (isSlideShow() && shuffles() && count > 1)
        step = QRandomGenerator::global()->bounded(1, int(count));
    index_ = (index_ + count + step) % count;
    showOtherWord();
    if (mode_ == Mode::Playing)
        startNextWordTimer();
}

void KLPlayWordsViewController::playPause()
{
    changeMode(mode_ == Mode::Playing ? Mode::Paused : Mode::Playing);
}

void KLPlayWordsViewController::startNextWordTimer()
{
    const std::chrono::milliseconds interval = std::chrono::seconds(secondsPerWord());
    showIntpTimer_.start(interval / 2, [this] { card_->showIntp(); });
    nextWordTimer_.start(interval, [this] { canMove(1) ? move(1) : playPause(); });
}

void KLPlayWordsViewController::stopTimers()
{
    nextWordTimer_.stop();
    showIntpTimer_.stop();
    controlsTimer_.stop();
}

void KLPlayWordsViewController::touchesBegan(const Touch&)
{
    if (mode_ != Mode::Playing || controlsTimer_.isActive() || !isActive())
        return;
    showControls(true);
    controlsTimer_.start(kControlsStay, [this] {
        showControls(false);
        startNextWordTimer();
    });
}

bool KLPlayWordsViewController::keyPressed(const QKeyEvent& key)
{
    switch (key.key()) {
    case Qt::Key_Left: move(-1); return true;
    case Qt::Key_Right: move(1); return true;
    case Qt::Key_Space: mode_ == Mode::Review ? card_->showIntp() : playPause(); return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (mode_ != Mode::Review)
            break;
        // A key that is held must not answer card after card unseen.
        if (!key.isAutoRepeat())
            card_->showsDefinition() ? remWord() : card_->showIntp();
        return true;
    }
    return BSBaseViewController::keyPressed(key);
}

void KLPlayWordsViewController::remWord()
{
    if (words_.isEmpty())
        return;
    KLWordBook::sharedInstance().setNextProgressForWord(this, words_.takeAt(index_).word);
    if (words_.isEmpty())
        return showReviewDone();
    index_ %= words_.size();
    showOtherWord();
}

void KLPlayWordsViewController::asyncPronounce()
{
    const auto pronounce = [this](const Accent& accent) {
        if (std::holds_alternative<std::monostate>(accent))
            return Toast::show("发音失败");
        const bool fromServer = std::holds_alternative<QUrl>(accent);
        Toast::show("正在获取发音");
        DictStatistics::logBasicEventWithType(EventType::Action, fromServer ? "wordbook_card_pronounce_web"
                                                                            : "wordbook_card_pronounce_local");
        WebMp3Player::sharedInstance().play(pronunciation_, accent);
    };
    workQueue().run(
        pronunciation_,
        [word = words_[index_].word] { return KLDictQuerier::sharedInstance().getUkAccentOfWord(word); }, pronounce);
}

void KLPlayWordsViewController::gotoDict()
{
    if (!routes().openSearch)
        return;
    DictStatistics::logBasicEventWithType(EventType::Action, "wordbook_show_defination_click");
    routes().openSearch(*this, words_[index_].word);
}
