/*
 * Reads usage events back out of the log database, after settle() has let queued work finish.
 */
#include "testapp/LoggedEvents.h"

#include "core/Paths.h"
#include "database/KLDatabase.h"
#include "testsupport/Waiting.h"

QStringList loggedEvents(const QString& prefix)
{
    settle();
    QStringList names;
    for (const KLDatabase::Log& log : KLDatabase(Paths::documents("logs.db")).logs()) {
        for (const QJsonValue& value : log.content) {
            // The key does not matter: a text value under any key can match. For a value that is
            // not text, toString() gives an empty string.
            if (value.toString().startsWith(prefix))
                names.append(value.toString());
        }
    }
    return names;
}

QList<QJsonObject> logged(const QString& name)
{
    settle();
    QList<QJsonObject> events;
    for (const KLDatabase::Log& log : KLDatabase(Paths::documents("logs.db")).logs()) {
        if (log.content.toVariantMap().values().contains(name))
            events.append(log.content);
    }
    return events;
}
