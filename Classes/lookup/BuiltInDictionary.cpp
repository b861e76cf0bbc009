#include "lookup/BuiltInDictionary.h"

#include "core/Files.h"
#include "core/Paths.h"
#include "lookup/Simplified.h"
#include "parser/LookupKey.h"
#include "parser/Speller.h"

#include <QFile>

#include <algorithm>
#include <array>

namespace {

/// Longer than any head word.
constexpr qsizetype kLongestWord = 256;

QString borrowed(QStringView text)
{
    return QString::fromRawData(text.data(), text.size());
}

} // namespace

BuiltInDictionary::BuiltInDictionary(const QString& folder) : folder_(folder)
{
    try {
        index_ = std::make_unique<WordIndex>(folder);
    } catch (const DamagedFile& damage) {
        putAside(damage);
    }
}

BuiltInDictionary::~BuiltInDictionary() = default;

const BuiltInDictionary& BuiltInDictionary::shared()
{
    static const auto* dictionary = new BuiltInDictionary(Paths::resources("dictionary"));
    return *dictionary;
}

template <class Read>
auto BuiltInDictionary::ask(const QString& text, Read read) const -> decltype(read())
{
    if (!index_ || QStringView(text).trimmed().size() > kLongestWord)
        return {};
    try {
        return read();
    } catch (const DamagedFile& damage) {
        putAside(damage);
        return {};
    }
}

std::vector<KLDictWord> BuiltInDictionary::suggestions(const QString& text) const
{
    return ask(text, [&] {
        const QString key = lookupKey(text);
        std::array<WordIndex::Id, 2 * kSuggestionCount> ids;
        std::size_t count = index_->suggest(key, std::span(ids).first(kSuggestionCount));
        const auto add = [&](const QString& otherSpelling) {
            if (otherSpelling == key)
                return;
            const std::size_t typed = std::min(count, kSuggestionCount);
            count = typed + index_->suggest(otherSpelling, std::span(ids).subspan(typed, kSuggestionCount));
            if (count > typed && !index_->find(key) && index_->find(otherSpelling))
                std::rotate(ids.begin(), ids.begin() + typed, ids.begin() + typed + 1);
        };
        // Some characters are both Traditional and Simplified (乾隆, 乾净), so what was typed is tried as it is too.
        add(toSimplified(key));
        if (count == 0)
            add(toSimplifiedFromTaiwan(key));
        add(Speller::withAnyOwner(key));
        std::vector<WordIndex::Id> found(ids.begin(), ids.begin() + std::min(count, kSuggestionCount));
        Speller(*index_).putMeantFirst(key, found);
        // "US" comes before "us" for whoever has typed the capitals.
        const auto exact = text.isLower() ? std::nullopt : index_->findWord(text);
        if (exact && index_->summary(*exact).word == text.trimmed()) {
            std::erase(found, *exact);
            found.insert(found.begin(), *exact);
        }
        found.resize(std::min(found.size(), kSuggestionCount));
        return wordsAt(found);
    });
}

std::optional<KLDictWord> BuiltInDictionary::find(const QString& text) const
{
    return findInAnySpelling(text, [&](const QString& spelling) { return index_->findWord(spelling); });
}

std::optional<KLDictWord> BuiltInDictionary::findInRunningText(const QString& text) const
{
    return findInAnySpelling(text,
                             [&](const QString& spelling) { return Speller(*index_).findInRunningText(spelling); });
}

template <class Find>
std::optional<KLDictWord> BuiltInDictionary::findInAnySpelling(const QString& text, Find find) const
{
    return ask(text, [&] {
        std::optional<WordIndex::Id> id = find(text);
        for (const auto simplify : {toSimplified, toSimplifiedFromTaiwan}) {
            if (id)
                break;
            if (const QString simplified = simplify(text); simplified != text)
                id = find(simplified);
        }
        return id ? std::optional(wordAt(*id)) : std::nullopt;
    });
}

std::vector<KLDictWord> BuiltInDictionary::corrections(const QString& text) const
{
    return ask(text, [&] { return wordsAt(Speller(*index_).corrections(text)); });
}

std::vector<KLDictWord> BuiltInDictionary::wordsAt(std::span<const std::uint32_t> ids) const
{
    std::vector<KLDictWord> words;
    words.reserve(ids.size());
    for (const WordIndex::Id id : ids)
        words.push_back(wordAt(id));
    return words;
}

std::size_t BuiltInDictionary::size() const
{
    return index_ ? index_->size() : 0;
}

KLDictWord BuiltInDictionary::wordAt(std::uint32_t id) const
{
    const WordIndex::Summary summary = index_->summary(id);
    // The server speaks any word, and the word itself is the key.
    const bool chinese = !summary.phone.isEmpty();
    return {.word = borrowed(summary.word),
            .trs = borrowed(summary.trs),
            .phone = borrowed(summary.phone),
            .ukphone = borrowed(summary.ukphone),
            .usphone = borrowed(summary.usphone),
            .speech = chinese ? borrowed(summary.word) : QString(),
            .ukspeech = chinese ? QString() : borrowed(summary.word),
            .usspeech = chinese ? QString() : borrowed(summary.word),
            .jsonTrs = [this, id] { return entryAt(id); }};
}

QString BuiltInDictionary::entryAt(std::uint32_t id) const
{
    try {
        return QString::fromUtf8(index_->entry(id));
    } catch (const DamagedFile& damage) {
        putAside(damage);
        return {};
    }
}

void BuiltInDictionary::putAside(const DamagedFile& damage) const
{
    const QString title = "内置词典";
    // Without its index the whole dictionary is made anew by the next build.
    for (const QString& path : {damage.path, WordIndex::indexPath(folder_)}) {
        if (QFile::exists(path))
            Files::putAside(path, title);
    }
    Files::reportDamage(title);
}
