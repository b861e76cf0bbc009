#pragma once

#include "core/Clock.h"
#include "testsupport/TestServer.h"

#include <QJsonArray>

inline const QString kToday = "2024-03-10";
inline const QString kYesterday = "2024-03-09";

/// An entry whose title is its id.
inline QJsonObject entry(const QString& id, const QString& style = "article", QJsonObject more = {})
{
    for (const auto& [key, value] : {std::pair{"id", id}, {"title", id}, {"style", style}})
        more[key] = value;
    return more;
}

/// Stops the clock on kToday, and scripts the feed's answers day by day. Other days have no cards.
class ScriptedFeed {
public:
    explicit ScriptedFeed(TestServer& server) : server_(server)
    {
        Clock::set(QDateTime(QDate::fromString(kToday, Qt::ISODate), QTime(12, 0)));
        answer({}, {});
        server.route("/appapi/applist", [](const standin::Request&) { return standin::Reply::notFound(); });
    }

    void answer(const QString& day, const QJsonArray& entries, QJsonObject body = {})
    {
        body[day] = entries;
        days_[day] = body;
        server_.route("/infoline", [days = days_](const standin::Request& request) {
            return standin::Reply::json(days.value(request.query("date")));
        });
    }

    /// Each as "update date".
    QStringList requests() const
    {
        QStringList asked;
        for (const standin::Request& request : server_.requests("/infoline"))
            asked.append(request.query("update") + ' ' + request.query("date"));
        return asked;
    }

private:
    TestServer& server_;
    QHash<QString, QJsonObject> days_;
};
