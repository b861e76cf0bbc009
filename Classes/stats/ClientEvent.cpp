/*
 * Keeps a usage event as one JSON object, with the name stored under its category. Extra keys go
 * into the same object, and toParam() reads name and time back from it.
 */
#include "stats/ClientEvent.h"

#include "core/Clock.h"
#include "core/Percent.h"

namespace {

/// A query may be a whole pasted page.
constexpr qsizetype kLongestText = 1000;

QString categoryOf(EventType type)
{
    switch (type) {
    case EventType::Action: return "action";
    case EventType::Show: return "show";
    case EventType::BookInner: return "bookinner";
    case EventType::Other: break;
    }
    return "other";
}

} // namespace

// `category_` is declared before `content_` and so is initialised first, which its use as a key
// here relies on.
ClientEvent::ClientEvent(EventType type, const QString& name, bool isCachable)
    : category_(categoryOf(type)), isCachable_(isCachable),
      content_{{category_, name}, {"date", Clock::now().toString("yyyy-MM-dd HH:mm:ss")}}
{
}

// An extra key equal to the category or to "date" would replace the event's own entry.
ClientEvent& ClientEvent::addExtraInfo(const QString& key, const QString& text)
{
    if (text.isNull())
        content_.remove(key);
    else if (text.size() > kLongestText)
        content_.insert(key, text.first(kLongestText - text[kLongestText].isLowSurrogate()));
    else
        content_.insert(key, text);
    return *this;
}

ClientEvent& ClientEvent::addExtraInfo(const QString& key, qint64 number)
{
    content_.insert(key, number);
    return *this;
}

QString ClientEvent::toParam() const
{
    return Percent::query(
        {{category_, content_[category_].toString()}, {"date", content_["date"].toString()}, {"category", "iphone"}});
}
