#include "translate/Translator.h"

#include "core/NotificationCenter.h"
#include "database/KLDictHistory.h"
#include "kit/screens/BSBaseViewController.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "util/Notifications.h"

namespace {

void addToHistory(const QString& text, const LanguagePair& pair, const QString& translation)
{
    workQueue().post([=] { KLDictHistory::sharedInstance().addTrans(text, translation, pair.index); });
}

} // namespace

void Translator::translate(const QString& text, const LanguagePair& pair)
{
    abandon();
    StatManager::sharedInstance().onQueryTrans();
    StatManager::sharedInstance().onQueryTimes();
    Request request{text, pair, {}, wanted_};
    request.started.start();
    XmlTranslateParser::translate(lifetime_, text, pair, [this, request](const XmlTranslateParser::Reply& reply) {
        didFindTranslateResult(request, reply);
    });
}

void Translator::didFindTranslateResult(const Request& request, const XmlTranslateParser::Reply& reply)
{
    const QString answer = reply.value_or(QString()).trimmed();
    const bool offline = answer.isEmpty() && request.pair.isChineseEnglish() && OfflineTranslator::hasTransData();
    DictStatistics::logBasicEventWithType(EventType::Action, "query_tran_use", offline ? "offline" : "web show");
    if (!offline) {
        const auto status = answer.isEmpty() ? Translation::Status::Failed : Translation::Status::Complete;
        return finish(request, {request.text, request.pair, answer, status}, reply);
    }
    // The engine may be left before it answers, and the text was asked all the same.
    addToHistory(request.text, request.pair, {});
    offline_.translate(request.wanted, request.text, request.pair, onProgress,
                       [=, this](const Translation& translation) { finish(request, translation, reply); });
}

void Translator::finish(const Request& request, const Translation& translation, const XmlTranslateParser::Reply& reply)
{
    if (translation.status != Translation::Status::Stopped) {
        const bool failed = translation.status == Translation::Status::Failed;
        addToHistory(request.text, request.pair, translation.text);
        if (!failed)
            NotificationCenter::post(Notifications::kSignificantEvent);
        DictStatistics::logBasicTimingQueryEventWithType(
            EventType::Other, request.text, request.started.elapsed() / 1000.0, "translate_query",
            failed ? "error" : "success", failed ? reply.value_or(XmlTranslateParser::kFailureMessage) : QString());
    }
    if (request.wanted.alive())
        onFinished(translation);
}
