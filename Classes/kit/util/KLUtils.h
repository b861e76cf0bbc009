#pragma once

#include <QString>

/// Small helpers on texts and dates. Escapes are in core/Percent.h, the state of the network in core/Reachability.h.
namespace KLUtils {

/// True for a text of nothing but white space.
bool isEmpty(QStringView text);
QString trimmedLeading(QStringView text);
QString trimmedTrailing(QStringView text);

/// Whether the text is an address with both a scheme and a host.
bool isURLVaild(const QString& text);

/// The result page's id for an offline dictionary's product id; empty for an unknown one.
QString dictKeyFromProductID(const QString& productId);

/// What people hear when something went out to `whom` and nothing came back.
QString unansweredBy(const QString& whom);

/// The local date as "yyyy-MM-dd".
QString getToday();
/// The next date of a feed, which runs backwards: the day before. Empty when `date` is none.
QString getNextDate(const QString& date);
/// The English name of month 1 to 12; otherwise empty.
QString monthOfYear(int month);

} // namespace KLUtils
