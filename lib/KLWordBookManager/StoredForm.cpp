/*
 * Converts texts and moments to and from the form in which the wordbook's file holds them.
 */
#include "KLWordBookManager/StoredForm.h"

#include "core/Clock.h"

namespace StoredForm {

QString text(QString text)
{
    return text.replace(u'\'', QLatin1String("\"\""));
}

QString restore(QString stored)
{
    return stored.replace(QLatin1String("\"\""), QLatin1String("'"));
}

QString moment(const QDateTime& moment)
{
    const QDateTime utc = moment.toUTC();
    // Always UTC with fixed widths and no fractions of a second; comparing such texts depends on
    // that.
    return utc.date().toString(Qt::ISODate) + u' ' + utc.time().toString(Qt::ISODate) + QLatin1String(" +0000");
}

QDateTime dateFromTime(const QString& stored)
{
    const QStringList parts = stored.split(u' ');
    // Rejoins the parts as "2014-06-01T08:30:00+0000", which Qt reads as ISO 8601.
    return parts.size() == 3 ? QDateTime::fromString(parts[0] + u'T' + parts[1] + parts[2], Qt::ISODate) : QDateTime();
}

QString day(const QDateTime& moment)
{
    return Clock::local(moment.toMSecsSinceEpoch()).date().toString(Qt::ISODate);
}

} // namespace StoredForm
