/*
 * Reads update information from XML and converts it to and from a map. The parser gathers the text
 * of elements by name, fromMap picks out the known ones, and the release note is then laid out for
 * display. The kFields table drives both directions, so its names serve as XML elements and as
 * stored keys.
 */
#include "feedback/AppUpdateInfoParser.h"

#include "util/AppInfo.h"
#include "util/VersionCompare.h"

#include <QXmlStreamReader>

namespace {

constexpr std::pair<const char*, QString AppUpdateInfo::*> kFields[] = {
    {"latestversion", &AppUpdateInfo::latestversion},
    {"downloadurl", &AppUpdateInfo::downloadurl},
    {"release_note", &AppUpdateInfo::release_note},
    {"event_count_to_rate", &AppUpdateInfo::event_count_to_rate},
};

QString formatted(const QString& releaseNote)
{
    // "a<br/> b" becomes the heading, then "a" and "b" on lines of their own.
    QString text = "更新内容：\n";
    for (const QString& line : releaseNote.split("<br/>"))
        text += line.trimmed() + '\n';
    return text;
}

} // namespace

QVariantMap AppUpdateInfo::toMap() const
{
    QVariantMap map;
    for (const auto& [name, field] : kFields) {
        // Empty fields are left out, so the size of the map tells how many are filled.
        if (!(this->*field).isEmpty())
            map.insert(name, this->*field);
    }
    return map;
}

AppUpdateInfo AppUpdateInfo::fromMap(const QVariantMap& map)
{
    AppUpdateInfo info;
    for (const auto& [name, field] : kFields)
        info.*field = map[name].toString();
    return info;
}

bool AppUpdateInfo::isNewer() const
{
    return VersionCompare::compareVersion(latestversion, AppInfo::version()) > 0;
}

std::optional<AppUpdateInfo> AppUpdateInfoParser::parse(const QByteArray& xml)
{
    QVariantMap texts;
    QString element;
    QString value;
    QXmlStreamReader reader(xml);
    while (!reader.atEnd()) {
        reader.readNext();
        if (reader.isStartElement()) {
            element = reader.name().toString();
            value.clear();
        } else if (reader.isCharacters()) {
            // Appended, because the reader may deliver one element's text in several pieces.
            value += reader.text();
        } else if (reader.isEndElement()) {
            // Taking the name empties it, so when a parent closes after its children its text goes
            // under an empty key, which fromMap does not read.
            texts.insert(std::exchange(element, {}), value.trimmed());
        }
    }
    // Malformed or truncated XML gives nothing, even if some fields had been read by then.
    if (reader.hasError())
        return {};
    AppUpdateInfo info = AppUpdateInfo::fromMap(texts);
    // The test keeps a missing note empty; formatted would turn it into a bare heading.
    if (!info.release_note.isEmpty())
        info.release_note = formatted(info.release_note);
    return info;
}
