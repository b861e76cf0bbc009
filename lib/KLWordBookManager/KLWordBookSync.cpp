/*
 * Speaks the sync protocol with the server. Local changes become an XML request, sent as a form
 * field, and the reply is turned into either an error or an answer that says what the run has to
 * do next. send ties the steps together and reads the clock, while the formatting and reading
 * functions get the time as an argument and do no network work themselves.
 */
#include "KLWordBookManager/KLWordBookSync.h"

#include "KLWordBookManager/KLWordBookXmlParser.h"
#include "core/Clock.h"
#include "core/Http.h"

namespace KLWordBookSync {

namespace {

// The codes an answer may carry. Numbers without a name here, such as 6, end as SyncError::Server
// in readAnswer.
enum ErrCode { Done = 0, DoneWithoutActions = 1, BadXml = 2, More = 3, Full = 4, Behind = 5, NotLoggedIn = 8 };

// 16 << 20 is 16,777,216 bytes, or 16 MiB.
constexpr qint64 kLargestAnswer = 16 << 20;
/// They are kept, and go back with every request.
constexpr qsizetype kLongestTimestamp = 100;

// Relies on withWordInfo() being true only when item.time is set, and withRemInfo() only when
// progress is, as both are dereferenced here.
QString formatAction(const KLSyncAction& action, const QDateTime& now)
{
    QString details;
    if (action.withWordInfo()) {
        const KLWordBookItem& item = action.item;
        details += QStringLiteral("<wordInfo><phonetic>%1</phonetic><trans>%2</trans><tags>%3</tags>"
                                  "<addtime>%4</addtime><flag>1</flag></wordInfo>")
                       .arg(cdata(item.phonetic.value_or("")), cdata(item.definition.value_or("")),
                            cdata(item.tags.value_or("")), QString::number(item.time->toSecsSinceEpoch()));
    }
    if (action.withRemInfo()) {
        // Sends an age in seconds, not a moment, so the two clocks need not agree. A change made
        // 90 seconds ago gives 90; one with no time, or with a time in the future, gives 0.
        const qint64 age = std::max<qint64>(0, action.remItem.remModTime.value_or(now).secsTo(now));
        details += QStringLiteral("<remInfo><progress>%1</progress><remModifyTime>%2</remModifyTime></remInfo>")
                       .arg(cdata(*action.remItem.progress), QString::number(age));
    }
    // All the values go in with a single arg call, so a word that itself contains %3 is not taken
    // for a placeholder.
    return QStringLiteral(R"(<action type="%1"><word>%2</word>%3</action>)")
        .arg(action.isAdd ? "add" : "del", cdata(action.word), details);
}

} // namespace

/// XML cannot carry most control characters in any form, and one of them would spoil every request from then on.
QString cdata(QString text)
{
    text.removeIf([](QChar unit) {
        return (unit < u' ' && unit != u'\t' && unit != u'\n' && unit != u'\r') || unit.unicode() >= 0xFFFE;
    });
    // The sequence ]]> inside the text would close the section early, so it is split: one section
    // ends after ]] and the next begins with >.
    return "<![CDATA[" + text.replace("]]>", "]]]]><![CDATA[>") + "]]>";
}

void send(Owner owner, const QUrl& url, const SyncActions& changes, const SyncTimestamps& timestamps,
          std::function<void(const Outcome&)> done)
{
    Http::Request request = Http::Request::form(url, {});
    // Replaces the empty form body, because formBody does its own encoding.
    request.body = formBody(formatXml(changes, timestamps, Clock::now()));
    request.timeout = std::chrono::seconds(60);
    request.maxBytes = kLargestAnswer;
    Http::send(owner, std::move(request), [done = std::move(done)](const Http::Response& response) {
        done(response.answered() ? readAnswer(response.body, Clock::now()) : SyncError::Connection);
    });
}

QString formatXml(const SyncActions& changes, const SyncTimestamps& timestamps, const QDateTime& now)
{
    QString actions;
    for (const KLSyncAction& change : changes)
        actions += formatAction(change, now);
    // Without changes the request is an update and has no action list; with at least one it is a
    // commit.
    return QStringLiteral(R"(<?xml version="1.0" encoding="utf-8" ?><request><type>words</type>)"
                          "<operation>%1</operation><maxLocalTimestamp>%2</maxLocalTimestamp>"
                          "<maxRemLocalTimestamp>%3</maxRemLocalTimestamp>%4</request>")
        .arg(changes.isEmpty() ? "update" : "commit", timestamps.word.toHtmlEscaped(), timestamps.rem.toHtmlEscaped(),
             changes.isEmpty() ? QString() : "<actionlist>" + actions + "</actionlist>");
}

QByteArray formBody(const QString& xml)
{
    // Characters such as & and + are still encoded, so nothing in the XML can end the data field
    // or be read as a space.
    return "data=" + xml.toUtf8().toPercentEncoding("*'();:,", "~") + "&version=2";
}

Outcome readAnswer(const QByteArray& xml, const QDateTime& now)
{
    const auto document = KLWordBookXmlParser::parseXml(xml, now);
    if (!document)
        return SyncError::Xml;
    // Tested before the operation and the timestamps, so that a refusal which lacks them still
    // asks for a login.
    if (document->errCode == NotLoggedIn)
        return SyncError::LoginNeeded;
    if (!document->hasOperation ||
        std::max(document->timestamps.word.size(), document->timestamps.rem.size()) > kLongestTimestamp)
        return SyncError::Server;

    // Timestamps count only as a pair. If either is empty, the answer carries none.
    std::optional<SyncTimestamps> timestamps;
    if (!document->timestamps.word.isEmpty() && !document->timestamps.rem.isEmpty())
        timestamps = document->timestamps;
    switch (document->errCode) {
    case Done: return SyncAnswer{SyncAnswer::Next::Finish, document->actions, timestamps};
    case DoneWithoutActions: return SyncAnswer{SyncAnswer::Next::Finish, {}, timestamps};
    case More: return SyncAnswer{SyncAnswer::Next::Again, document->actions, timestamps};
    // Carries neither actions nor timestamps: the run has to update before it can commit.
    case Behind: return SyncAnswer{SyncAnswer::Next::UpdateFirst};
    case BadXml: return SyncError::Xml;
    case Full: return SyncError::ServerFull;
    default: return SyncError::Server;
    }
}

} // namespace KLWordBookSync
