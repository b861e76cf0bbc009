/*
 * Turns a millisecond timestamp held as text into a year and month.
 */
#include "store/parts/StoreTexts.h"

#include "core/Clock.h"
#include "core/Json.h"

QString monthText(const QString& milliseconds)
{
    const qint64 moment = Json::integer(milliseconds);
    return moment == 0 ? QString() : Clock::local(moment).toString("yyyy-MM");
}
