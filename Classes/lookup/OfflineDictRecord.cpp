/*
 * Converts a pack's record to and from the map in which it is stored. fromMap() fills the plain
 * fields, then checks the three choices, the file name and the required texts, and gives nothing
 * if one check fails. toMap() writes the same keys with the choices as numbers, so a valid record
 * survives the round trip.
 */
#include "lookup/OfflineDictRecord.h"

#include <QRegularExpression>

namespace {

template <class Enum>
bool readChoice(const QVariant& value, Enum first, Enum last, Enum& choice)
{
    // A missing value reads as 0. That is refused for the content, which starts at 1, but means
    // EnglishChinese for the language and Enabled for the state.
    choice = Enum(value.toInt());
    return choice >= first && choice <= last;
}

} // namespace

std::optional<OfflineDictRecord> OfflineDictRecord::fromMap(const QVariantMap& fields)
{
    OfflineDictRecord record{.productId = fields["productId"].toString(),
                             .name = fields["name"].toString(),
                             .file = fields["file"].toString(),
                             .version = fields["version"].toInt(),
                             .entries = fields["entries"].toLongLong(),
                             .size = fields["size"].toLongLong(),
                             .outdated = fields["outdated"].toBool()};
    if (!readChoice(fields["content"], Content::Voice, Content::Translation, record.content) ||
        !readChoice(fields["language"], Language::EnglishChinese, Language::ChineseChinese, record.language) ||
        !readChoice(fields["state"], State::Enabled, State::Damaged, record.state))
        return {};
    // The name comes from the server and ends up in paths; that of a translation pack is its two languages.
    static const QRegularExpression packName(R"(\A[A-Za-z0-9_-]{1,64}\.kld\z)");
    static const QRegularExpression archiveName(R"(\A[a-z]{2}\.zip\z)");
    // The patterns cover the whole name, so "en.zip" passes for translation data and "../en.zip"
    // does not.
    const bool named = (record.content == Content::Translation ? archiveName : packName).match(record.file).hasMatch();
    if (!named || record.productId.isEmpty() || record.name.isEmpty())
        return {};
    return record;
}

QVariantMap OfflineDictRecord::toMap() const
{
    return {{"productId", productId},    {"name", name},        {"file", file},       {"content", int(content)},
            {"language", int(language)}, {"version", version},  {"entries", entries}, {"size", size},
            {"state", int(state)},       {"outdated", outdated}};
}
