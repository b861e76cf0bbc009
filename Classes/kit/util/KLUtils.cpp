/*
 * Answers small questions about texts, product ids and dates, and keeps no state between calls.
 */
#include "util/KLUtils.h"

#include "core/Clock.h"

#include <QLocale>
#include <QUrl>

bool KLUtils::isEmpty(QStringView text)
{
    return text.trimmed().isEmpty();
}

QString KLUtils::trimmedLeading(QStringView text)
{
    // Only the view shrinks; the text is copied once, at the end.
    while (!text.isEmpty() && text.front().isSpace())
        text = text.sliced(1);
    return text.toString();
}

QString KLUtils::trimmedTrailing(QStringView text)
{
    while (!text.isEmpty() && text.back().isSpace())
        text.chop(1);
    return text.toString();
}

bool KLUtils::isURLVaild(const QString& text)
{
    const QUrl url(text);
    // `QUrl` also accepts a relative path such as "word/page" as valid, so the scheme and host are
    // checked separately.
    return url.isValid() && !url.scheme().isEmpty() && !url.host().isEmpty();
}

QString KLUtils::dictKeyFromProductID(const QString& productId)
{
    // None of these endings closes another, so at most one fits and their order does not matter.
    // Case counts.
    static constexpr std::pair<const char*, const char*> kKeysByEnding[] = {
        {"21dict", "ec21"}, {"ee", "ee"},     {"hanying", "ce_new"},    {"hh", "hh"},
        {"phrase", "phrs"}, {"syno", "syno"}, {"wordform", "wordform"},
    };
    for (const auto& [ending, key] : kKeysByEnding) {
        if (productId.endsWith(ending))
            return key;
    }
    return {};
}

QString KLUtils::unansweredBy(const QString& whom)
{
    return "没有收到" + whom + "的回应，可能已经发出";
}

QString KLUtils::getToday()
{
    return Clock::today().toString(Qt::ISODate);
}

QString KLUtils::getNextDate(const QString& date)
{
    // The first of a month leads to the last day of the month before. An invalid date stays
    // invalid and prints as empty text.
    return QDate::fromString(date, Qt::ISODate).addDays(-1).toString(Qt::ISODate);
}

QString KLUtils::monthOfYear(int month)
{
    return QLocale::c().monthName(month);
}
