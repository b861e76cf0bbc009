#include "lookup/KLDictQuerier.h"

#include "core/Http.h"
#include "core/Json.h"
#include "lookup/BuiltInDictionary.h"
#include "lookup/DictServer.h"
#include "lookup/OfflineDictManager.h"
#include "settings/Servers.h"

namespace {

QString codeOf(QueryLanguage language)
{
    switch (language) {
    case QueryLanguage::French: return "fr";
    case QueryLanguage::Japanese: return "jap";
    case QueryLanguage::Korean: return "ko";
    default: return "eng";
    }
}

QStringList dictionariesOf(QueryLanguage language)
{
    switch (language) {
    case QueryLanguage::French: return {"fc", "cf", "simple", "typos", "web_trans"};
    case QueryLanguage::Japanese: return {"jc", "cj", "simple", "typos", "web_trans"};
    case QueryLanguage::Korean: return {"kc", "ck", "simple", "typos", "web_trans"};
    default:
        return {"ec", "ce",   "simple", "typos",    "ec21",      "ce_new",   "ee",
                "hh", "phrs", "syno",   "wordform", "web_trans", "pic_dict", "baike_relative"};
    }
}

/// Servers refuse long addresses, and nothing this long is a word.
QString escapedWord(const QString& word)
{
    return Percent::encode(word.left(200));
}

QUrl lookupUrl(QueryLanguage language, const QString& word, const QStringList& dictionaries)
{
    return DictServer::url("/jsonapi?client=mobile&le=" + codeOf(language) + "&q=" + escapedWord(word) +
                           "&dicts=" + Percent::encode(dictionaries.join(',')));
}

QUrl wikiUrl(const QString& term)
{
    return lookupUrl(QueryLanguage::English, term, {"baike_detail", "baike_relative"});
}

DictAnswer answerOf(const Http::Response& response)
{
    const QJsonValue json = response.ok() ? Json::parseWithin(response.body) : QJsonValue();
    if (!json.isObject())
        return {DictAnswer::Status::Failed};
    return {json.toObject().isEmpty() ? DictAnswer::Status::Nothing : DictAnswer::Status::Found, json.toObject()};
}

void ask(Owner owner, const QUrl& url, KLDictQuerier::OnAnswer onAnswer)
{
    Http::get(owner, url,
              [onAnswer = std::move(onAnswer)](const Http::Response& response) { onAnswer(answerOf(response)); });
}

DictAnswer askAndWait(const QUrl& url)
{
    return answerOf(Http::sendBlocking({.url = url}));
}

Accent accentOf(const QString& word, const QString& voicePack, int type)
{
    if (QByteArray sound = OfflineDictManager::sharedManager().queryVoice(voicePack, word); !sound.isEmpty())
        return sound;
    const QUrl url = DictServer::url("/dictvoice?audio=" + escapedWord(word) + "&type=" + QString::number(type));
    return url.isEmpty() ? Accent() : Accent(url);
}

} // namespace

QString DictAnswer::text() const
{
    return Json::write(json);
}

KLDictQuerier& KLDictQuerier::sharedInstance()
{
    static KLDictQuerier querier;
    return querier;
}

QString KLDictQuerier::input() const
{
    const std::lock_guard lock(mutex_);
    return input_;
}

void KLDictQuerier::setInput(const QString& input)
{
    const std::lock_guard lock(mutex_);
    input_ = input;
}

KLDictQuerier::Words KLDictQuerier::getSuggestByInput(const QString& text) const
{
    return BuiltInDictionary::shared().suggestions(text);
}

KLDictQuerier::Words KLDictQuerier::getSuggestionByInput(const QString& text)
{
    setInput(text);
    return getSuggestByInput(text);
}

std::optional<KLDictWord> KLDictQuerier::definitionOfWord(const QString& text) const
{
    return BuiltInDictionary::shared().find(text);
}

std::optional<KLDictWord> KLDictQuerier::definitionOfText(const QString& text) const
{
    return BuiltInDictionary::shared().findInRunningText(text);
}

KLDictQuerier::Words KLDictQuerier::typos(const QString& text) const
{
    return BuiltInDictionary::shared().corrections(text);
}

QUrl KLDictQuerier::definitionsUrl(const QString& word) const
{
    const QueryLanguage language = language_;
    return lookupUrl(language, word, dictionariesOf(language));
}

QUrl KLDictQuerier::wikiListUrl(const QString& text) const
{
    return lookupUrl(language_, text, {"baike_relative"});
}

void KLDictQuerier::getWebDefinitionOfWord(Owner owner, const QString& word, OnAnswer onAnswer)
{
    setInput(word);
    ask(owner, definitionsUrl(word), std::move(onAnswer));
}

DictAnswer KLDictQuerier::getWebDefinitionOfWord(const QString& word)
{
    setInput(word);
    return askAndWait(definitionsUrl(word));
}

void KLDictQuerier::getWebJsonForWord(Owner owner, const QString& word, const QString& dictId, OnAnswer onAnswer) const
{
    ask(owner, lookupUrl(language_, word, {dictId}), std::move(onAnswer));
}

DictAnswer KLDictQuerier::getWebJsonForWord(const QString& word, const QString& dictId) const
{
    return askAndWait(lookupUrl(language_, word, {dictId}));
}

void KLDictQuerier::getJsonWikiOfWord(Owner owner, const QString& term, OnAnswer onAnswer) const
{
    ask(owner, wikiUrl(term), std::move(onAnswer));
}

DictAnswer KLDictQuerier::getJsonWikiOfWord(const QString& term) const
{
    return askAndWait(wikiUrl(term));
}

void KLDictQuerier::getJsonWikiListOfWord(Owner owner, const QString& text, OnAnswer onAnswer) const
{
    ask(owner, wikiListUrl(text), std::move(onAnswer));
}

DictAnswer KLDictQuerier::getJsonWikiListOfWord(const QString& text) const
{
    return askAndWait(wikiListUrl(text));
}

void KLDictQuerier::checkHasGlobalPronounce(Owner owner, const QString& word, std::function<void(bool)> onAnswer) const
{
    ask(owner, DictServer::url("/mvoice?word=" + escapedWord(word)),
        [onAnswer = std::move(onAnswer)](const DictAnswer& answer) { onAnswer(Json::flag(answer.json["contain"])); });
}

Accent KLDictQuerier::getUkAccentOfWord(const QString& word) const
{
    return accentOf(word, "kldict.pro.voiceUK", 1);
}

Accent KLDictQuerier::getUsAccentOfWord(const QString& word) const
{
    return accentOf(word, "kldict.pro.voiceUS", 2);
}

QUrl KLDictQuerier::getAccentOfWord(const QString& speechKey) const
{
    return DictServer::url("/speech?audio=" + speechKey);
}

QUrl KLDictQuerier::getAccentOfWord(const QString& text, const QString& languageCode) const
{
    return DictServer::url("/dictvoice?audio=" + Percent::encode(text) + "&le=" + Percent::encode(languageCode));
}

QUrl KLDictQuerier::getSents(const QString& link) const
{
    const QUrl url(link);
    if (!Http::isWebAddress(url))
        return DictServer::url("/dictvoice?audio=" + link);
    // The common parameters say who is asking, which is no business of other hosts.
    if (!Servers::isOwn(url))
        return url;
    return DictServer::withCommonParameters(url);
}
