#include "result/DictResultViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "kit/screens/PhotoBrowser.h"
#include "lookup/KLDictQuerier.h"
#include "lookup/Phonetic.h"
#include "pronounce/KLSoundView.h"
#include "query/IndexQueryInputView.h"
#include "query/QueryLanguageChooser.h"
#include "query/QueryListView.h"
#include "result/DictResultFooter.h"
#include "result/DictResultListView.h"
#include "result/DictResultWebView.h"
#include "result/KLWikiViewController.h"
#include "result/PageLink.h"
#include "result/SimpleDictResultCell.h"
#include "result/WordbookCelebration.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/controls/TextField.h"
#include "ui/screens/Toast.h"
#include "util/DeviceInfo.h"
#include "util/Notifications.h"

#include <QKeyEvent>

namespace {

/// The screen on top and the one that going back uncovers keep their pages.
constexpr std::size_t kScreensWithPages = 2;
constexpr int kMostPictures = 2;

/// The pictures that the picture dictionary's section shows.
QStringList picDictImages(const QJsonValue& model)
{
    QStringList images;
    for (const QJsonValue pic : Json::list(model["pic"])) {
        const QString image = pic["image"].toString().trimmed();
        if (PageLink::parse(image).kind == PageLink::Kind::Web && images.size() < kMostPictures)
            images.append(image);
    }
    return images;
}

/// The other languages have no local dictionary, and the events of the local road leave them out.
bool looksUpLocally()
{
    return DictSettings::sharedInstance().queryLanguage() == QueryLanguage::English;
}

void logResultDrawn()
{
    if (!looksUpLocally())
        return;
    const double seconds = StatManager::sharedInstance().onQueryResultLoadDuration();
    DictStatistics::logBasicTimingEventWithType(EventType::Other, seconds, "definition_load", {},
                                                DeviceInfo::netstate());
}

} // namespace

DictResultViewController::DictResultViewController(Style style) : style_(style)
{
    setNavigationBarHidden(style == Style::Search);
    setHidesTabBar(style == Style::WordPage);
}

void DictResultViewController::openWord(ViewController& from, const QString& word, Style style)
{
    // The second of two quick presses finds its screen covered already.
    NavigationController* stack = from.navigationController();
    if (!stack || stack->top() != &from || word.trimmed().isEmpty())
        return;
    const auto page = makeScreen<DictResultViewController>(style);
    page->directQueryDict(word);
    stack->push(page);
}

void DictResultViewController::directQueryDict(const QString& word)
{
    view();
    invokeQuery(word);
}

void DictResultViewController::preloadResultCells()
{
    view();
    results_->mainCell()->webview()->loadHTMLView();
}

// ---- Life cycle

void DictResultViewController::viewDidLoad()
{
    KemlinHideInputViewContoller::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    addResultList();
    if (style_ == Style::Search)
        addSearchViews();
    else
        setTitle("单词释义");
}

void DictResultViewController::addResultList()
{
    results_ = view()->add<DictResultListView>();
    const double top = style_ == Style::Search ? IndexQueryInputView::kFullHeight : 0;
    results_->setFrame(view()->bounds().adjusted(0, top, 0, 0));
    results_->autoresizing = FlexibleSize;
    results_->onLink = [this](const QString& id, const QString& link) { followLink(id, link); };
    results_->onMore = [this](const QString& id, const MoreButton& more) { showComplete(id, more); };
    results_->onTypo = [this](const QString& word) { invokeQuery(word); };
    results_->onDrawn = logResultDrawn;

    SimpleDictResultCell* mainCell = results_->mainCell();
    mainCell->onAccent = [this](Voice voice) { actionAccent(voice); };
    mainCell->onGlobalPronounce = [this] { actionGlobalPronounce(); };
    mainCell->onWordbook = [this] { actionAddToWordbook(); };

    auto* footer = new DictResultFooter([this] { lookup_.invokeWebQuery(); });
    results_->setFooter(footer);
    lookup_.onWebStateChanged = [this, footer] { footer->setState(lookup_.webState()); };
    lookup_.onResultChanged = [this] { results_->show(lookup_.result(), lookup_.hasGlobalPronounce()); };
}

void DictResultViewController::addSearchViews()
{
    inputView_ = view()->add<IndexQueryInputView>();
    inputView_->delegate = this;
    inputView_->switchViews(true);
    inputView_->textView()->setAccessoryView(keyboardFunction());

    queryList_ = view()->add<QueryListView>(inputView_->textView());
    queryList_->setFrame(results_->frame());
    queryList_->autoresizing = FlexibleSize;
    queryList_->onWord = [this](const QString& word) { invokeQuery(word); };
    queryList_->onFirstSuggestion = [this](const QString& word) { showWord(word); };
    queryList_->onWiki = [this](const QString& term) { KLWikiViewController::search(*this, term); };

    ddLang_ = view()->add<QueryLanguageChooser>();
    ddLang_->onLanguageChanged = [this] { languageDidChange(); };
}

void DictResultViewController::viewWillAppear(bool animated)
{
    KemlinHideInputViewContoller::viewWillAppear(animated);
    results_->restorePages();
    results_->updateWordbookMark();
    if (style_ != Style::Search)
        return;
    inputView_->setNeedsLayout();
    if (!queryList_->isHidden())
        showQueryList(inputView_->text());
}

void DictResultViewController::viewDidAppear(bool animated)
{
    KemlinHideInputViewContoller::viewDidAppear(animated);
    DictStatistics::endTimingEvent();
    releaseCoveredPages();
    if (style_ == Style::Search && !queryList_->isHidden())
        inputView_->becomeFirstResponder();
}

/// Links lead on without end, and every word page brings a page for each of its sections.
void DictResultViewController::releaseCoveredPages()
{
    if (!navigationController())
        return;
    const NavigationController::Stack& stack = navigationController()->screens();
    for (std::size_t i = 0; i + kScreensWithPages < stack.size(); ++i) {
        auto* covered = dynamic_cast<DictResultViewController*>(stack[i].get());
        if (covered && covered->style_ == Style::WordPage && covered->isViewLoaded())
            covered->results_->releasePages();
    }
}

bool DictResultViewController::goBack()
{
    if (style_ == Style::WordPage)
        return KemlinHideInputViewContoller::goBack();
    invokeCancel();
    return true;
}

bool DictResultViewController::keyPressed(const QKeyEvent& key)
{
    // Over a result a new word begins; over suggestions the old one goes on.
    return (style_ == Style::Search && inputView_->textView()->takeSearchKey(key, queryList_->isHidden())) ||
           KemlinHideInputViewContoller::keyPressed(key);
}

void DictResultViewController::scrollToTop()
{
    if (queryList_ && !queryList_->isHidden())
        queryList_->scrollToTop();
    else
        results_->scrollToTop();
}

// ---- The search bar

void DictResultViewController::showQueryList(const QString& text)
{
    if (text.isEmpty())
        currentWord_.clear();
    setShowsResult(false);
    queryList_->showFor(text);
}

void DictResultViewController::setShowsResult(bool shows)
{
    // Transparent, not hidden: the pages must keep drawing to be quick with the next word.
    results_->setAlpha(shows ? 1 : 0);
    results_->setEnabled(shows);
    queryList_->setHidden(shows);
}

void DictResultViewController::textBeginToInput(const QString& text)
{
    inputView_->setText(text.trimmed());
    showQueryList(text);
}

void DictResultViewController::clearEdit()
{
    inputView_->clearEditer();
}

void DictResultViewController::invokeQuery(const QString& text)
{
    const QString word = text.trimmed();
    if (word.isEmpty())
        return;
    if (looksUpLocally())
        DictStatistics::logBasicQueryEvent(word, "query_local_dict_use", "dict");
    showWord(word);
}

void DictResultViewController::showWord(const QString& word)
{
    StatManager::sharedInstance().setQueryResultLoadTime();
    results_->clear();
    // Nobody wants to hear the former word under this one.
    KLSoundView::interrupt();
    lookup_.start(word);
    currentWord_ = lookup_.result().word();
    if (style_ == Style::Search) {
        inputView_->resignFirstResponder();
        inputView_->setText(currentWord_);
        setShowsResult(true);
    }
}

void DictResultViewController::invokeCancel()
{
    lookup_.clear();
    results_->clear();
    inputView_->resignFirstResponder();
    inputView_->setText({});
    showQueryList({});
    NotificationCenter::post(Notifications::kCancelIndexInput);
    dissmissSelfAnimated(false);
}

void DictResultViewController::invokeLanguageSelection()
{
    ddLang_->open();
}

void DictResultViewController::languageDidChange()
{
    inputView_->setNeedsLayout();
    if (currentWord_.isEmpty())
        showQueryList(inputView_->text());
    else
        invokeQuery(currentWord_);
}

// ---- What a result leads to

void DictResultViewController::showComplete(const QString& id, const MoreButton& more)
{
    DictStatistics::logBasicEventWithType(EventType::Action, "dict_more_defination", id);
    const DictResult& result = lookup_.result();
    KLWikiViewController::open(*this, {.kind = KLWikiViewController::Request::Kind::FullEntry,
                                       .query = result.word(),
                                       .dictId = id,
                                       .model = more.local ? result.model(id) : QJsonValue()});
}

void DictResultViewController::followLink(const QString& id, const QString& text)
{
    const PageLink link = PageLink::parse(text);
    if (link.kind == PageLink::Kind::Wiki && isActive())
        DictStatistics::logBasicQueryEvent(link.value, "wiki_query", "list");
    if (link.kind != PageLink::Kind::Picture)
        return link.follow(*this, whileActive(), id);
    const QStringList images = picDictImages(lookup_.result().model(id));
    if (const int index = link.value.toInt() - 1; index >= 0 && index < images.size())
        present(makeScreen<PhotoBrowser>(images, index));
}

void DictResultViewController::actionAccent(Voice voice)
{
    const KLDictQuerier& querier = KLDictQuerier::sharedInstance();
    const DictResult& result = lookup_.result();
    const auto pronounce = [this](const Accent& audio, const QString& kind) {
        if (KLSoundView::pronounce(whileActive(), audio))
            DictStatistics::logBasicEventWithType(EventType::Action, "voice_query", kind);
    };
    StatManager::sharedInstance().setPronunciationTime();
    switch (voice) {
    case Voice::British: return pronounce(querier.getUkAccentOfWord(result.word()), "uk");
    case Voice::American: return pronounce(querier.getUsAccentOfWord(result.word()), "us");
    case Voice::General: return pronounce(querier.getAccentOfWord(result.info().speech), "tts");
    }
}

void DictResultViewController::actionGlobalPronounce()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "phonetic_click");
    if (navigationController() && navigationController()->top() == this)
        routes().openGlobalPronunciation(*this, lookup_.result().word());
}

void DictResultViewController::actionAddToWordbook()
{
    if (std::exchange(changingWordbook_, true))
        return;
    KLWordBook& wordbook = KLWordBook::sharedInstance();
    const QString word = lookup_.result().word();
    const bool adds = !wordbook.hasWord(word);
    const auto done = [this, word, adds](bool saved) {
        changingWordbook_ = false;
        results_->updateWordbookMark();
        if (!saved)
            return Toast::show(adds ? "添加到单词本失败" : "从单词本中移除失败");
        DictStatistics::logBasicEventWithType(EventType::Action, "dict_add_wordbook", adds ? "add" : "delete");
        if (adds)
            WordbookCelebration::show(whileActive(), word);
        else
            Toast::show("已从单词本中移除");
    };
    if (adds)
        wordbook.addWord(this, word, Phonetic::forWordBook(lookup_.result().info()), results_->wordbookDefinition(),
                         done);
    else
        wordbook.delWord(this, word, done);
}
