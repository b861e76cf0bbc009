#include "lesson/LessonLink.h"

#include "core/Http.h"
#include "core/Json.h"

namespace {

using enum LessonLink::Kind;

QString decoded(const QString& text)
{
    return Percent::decode(text).value_or(text);
}

/// "speech:word&type=2"
LessonLink speechLink(const QString& text)
{
    const bool british = !text.contains('=') || Json::integer(text.section('=', 1)) == 1;
    return {british ? SpeakBritish : SpeakAmerican, decoded(text.section(':', 1).section('&', 0, 0))};
}

LessonLink appLink(const QString& host, const QString& action, const QString& query)
{
    if (action == "query" && (host == "carvile" || host == "dict"))
        return {host == "dict" ? Dictionary : Query, decoded(query.mid(2))};
    if (host != "carvile")
        return {};
    return {action == "navi_back" ? Back : action == "feedback" ? Feedback : None};
}

} // namespace

LessonLink LessonLink::parse(const QString& text)
{
    if (text.startsWith("speech:"))
        return speechLink(text);
    const QUrl url(text);
    const QString last = url.adjusted(QUrl::StripTrailingSlash).fileName();
    // Pages in circulation spell the scheme both ways.
    if (url.scheme() == "kldict" || url.scheme() == "kldcit")
        return appLink(url.host(), last, url.query(QUrl::FullyEncoded));
    // What a script makes of a value that it lacks.
    if (last == "undefined")
        return {};
    if (Http::isWebAddress(url))
        return {Web, text};
    if (url.isRelative() && url.authority().isEmpty() && !url.path().isEmpty())
        return {File, url.path(), url.toEncoded(QUrl::RemovePath)};
    return {};
}
