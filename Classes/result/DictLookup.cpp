/*
 * Takes a word through the local dictionaries and, depending on language and settings, on to the
 * server. The start method resets everything, fills result_ and picks a web state; invokeWebQuery
 * serves both the automatic question and a later request or retry, and receive merges the answer.
 * Listeners hear of changes through two callbacks, one for the result and one for the web state.
 */
#include "result/DictLookup.h"

#include "core/Reachability.h"
#include "kit/Routes.h"
#include "kit/screens/BSBaseViewController.h"
#include "lookup/KLDictQuerier.h"
#include "lookup/OfflineDictManager.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"

namespace {

void addToHistory(const QString& word, const QString& definition = {}, const QString& json = {})
{
    // Captures copies, because the job runs on the work queue after the caller's references may
    // have gone.
    workQueue().post([=] { KLDictHistory::sharedInstance().addWord(word, definition, json); });
}

} // namespace

void DictLookup::start(const QString& word)
{
    clear();
    const DictSettings& settings = DictSettings::sharedInstance();
    language_ = settings.queryLanguage();
    const bool isLocal = language_ == QueryLanguage::English;
    if (isLocal)
        lookUpLocally(word);
    else
        result_ = DictResult({.word = word}, language_);

    if (!Servers::isConfigured()) {
        // An empty merge marks the result as complete, so that isNothingFound can become true
        // without a server.
        if (isLocal)
            result_.merge({});
        setWebState(isLocal ? WebState::Done : WebState::NoServer);
    } else if (!isLocal || settings.isAutoWeb()) {
        invokeWebQuery();
    } else {
        setWebState(WebState::Offered);
        if (Reachability::isWiFi())
            checkHasGlobalPronounce();
    }
    // Comes after the web state is set, so a listener that reads both sees them match.
    onResultChanged();
}

void DictLookup::lookUpLocally(const QString& word)
{
    const KLDictQuerier& querier = KLDictQuerier::sharedInstance();
    // An unknown word still yields an entry that carries its text, on which the offline lookup and
    // the result are built.
    const KLDictWord info = querier.definitionOfText(word).value_or(KLDictWord{.word = word});
    result_ =
        DictResult(info, language_, OfflineDictManager::sharedManager().queryWord(info.word), querier.typos(word));
    addToHistory(info.word, info.trs, info.toJsonString());
}

void DictLookup::invokeWebQuery()
{
    if (!Reachability::isConnected())
        return setWebState(WebState::Failed);
    // With automatic queries off, an English word gets here only on request, so this counts as a
    // click.
    if (language_ == QueryLanguage::English && !DictSettings::sharedInstance().isAutoWeb())
        DictStatistics::logBasicEventWithType(EventType::Action, "dict_to_load_web_click");
    DictStatistics::logBasicQueryEvent(result_.word(), "query_web_dict_use");

    QElapsedTimer asked;
    asked.start();
    // A retry drops the question that was still open.
    webQuery_.renewLifetime();
    KLDictQuerier& querier = KLDictQuerier::sharedInstance();
    // The querier is shared, so the language is set anew before each question.
    querier.setLanguage(language_);
    querier.getWebDefinitionOfWord(webQuery_, result_.word(),
                                   [this, asked](const DictAnswer& answer) { receive(answer, asked); });
    checkHasGlobalPronounce();
    setWebState(WebState::Loading);
}

void DictLookup::clear()
{
    webQuery_.renewLifetime();
    pronunciationCheck_.renewLifetime();
    result_ = {};
    hasGlobalPronounce_ = false;
    setWebState(WebState::Done);
}

void DictLookup::receive(const DictAnswer& answer, const QElapsedTimer& asked)
{
    // A failure leaves the result unmerged: the local sections stay, and the word is not declared
    // unknown.
    if (!answer.failed()) {
        result_.merge(answer.json);
        // Milliseconds become seconds: 1500 is logged as 1.5.
        DictStatistics::logBasicTimingQueryEventWithType(EventType::Other, result_.word(), asked.elapsed() / 1000.0,
                                                         "webdict_query", answer.json.isEmpty() ? "fail" : "sucess");
        onResultChanged();
    }
    // English words were recorded by lookUpLocally. The others wait until here, where the merge
    // may have supplied the head word's spelling, and are recorded even after a failure.
    if (language_ != QueryLanguage::English)
        addToHistory(result_.info().word);
    setWebState(answer.failed() ? WebState::Failed : WebState::Done);
}

void DictLookup::checkHasGlobalPronounce()
{
    // A positive finding holds until clear, so a web query that follows the check made in start
    // need not ask again.
    if (hasGlobalPronounce_ || language_ != QueryLanguage::English || !routes().openGlobalPronunciation)
        return;
    pronunciationCheck_.renewLifetime();
    KLDictQuerier::sharedInstance().checkHasGlobalPronounce(pronunciationCheck_, result_.word(), [this](bool contains) {
        if (!contains)
            return;
        DictStatistics::logBasicEventWithType(EventType::Action, "phonetic_show");
        hasGlobalPronounce_ = true;
        onResultChanged();
    });
}

void DictLookup::setWebState(WebState state)
{
    // The exchange returns the old state, so setting the same state twice notifies nobody.
    if (std::exchange(webState_, state) != state)
        onWebStateChanged();
}
