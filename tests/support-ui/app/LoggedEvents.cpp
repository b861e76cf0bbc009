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
            if (value.toString().startsWith(prefix))
                names.append(value.toString());
        }
    }
    return names;
}
