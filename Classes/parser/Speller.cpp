#include "parser/Speller.h"

#include "parser/LookupKey.h"
#include "parser/Misspelling.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace {

using Candidate = OfflineTypoData::Candidate;

constexpr std::size_t kMostCorrections = 6;
constexpr std::size_t kMostDoubts = 2;
constexpr int kUsualSlip = Misspelling::kSlip * 4 / 5;
constexpr int kMissingBlank = 30;
constexpr std::uint32_t kCommonWords = 15000;
constexpr std::uint32_t kWordsWorthLearning = 20000;
constexpr int kUnheardOf = 1000;
/// Seven times and more.
constexpr int kMuchRarer = 28;
constexpr qsizetype kLongestPhrase = 5;

bool isOuterSign(QChar c)
{
    // These belong to their word: C#, 100%, R&.
    return c.isSpace() || QStringView(u"<>`~").contains(c) || (c.isPunct() && !QStringView(u"#%&@").contains(c));
}

bool isEvident(const Candidate& each)
{
    return each.cost <= kUsualSlip && each.score - each.cost <= OfflineTypoData::rarityOf(kCommonWords);
}

} // namespace

QString Speller::withoutOuterPunctuation(const QString& text)
{
    QStringView bare = text;
    while (!bare.isEmpty() && isOuterSign(bare.front()))
        bare = bare.sliced(1);
    while (!bare.isEmpty() && isOuterSign(bare.back()))
        bare.chop(1);
    return bare.toString();
}

std::optional<WordIndex::Id> Speller::findInRunningText(const QString& text) const
{
    const QString bare = withoutOuterPunctuation(text);
    const bool isAbbreviation = bare.contains(u'.') && text.contains(bare + u'.');
    const QString owner = lookupKey(bare).endsWith(u"'s") ? bare.chopped(2) : bare;
    for (const QString& word : {text, isAbbreviation ? bare + u'.' : bare, bare, owner}) {
        if (const auto id = index_.findWord(word))
            return id;
    }
    return findPhrase(lookupKey(bare));
}

std::optional<WordIndex::Id> Speller::findPhrase(const QString& phrase) const
{
    const qsizetype blank = phrase.indexOf(u' ');
    const auto first = blank > 0 ? index_.find(phrase.first(blank)) : std::nullopt;
    if (!first)
        return {};
    const QJsonDocument entry = QJsonDocument::fromJson(index_.entry(*first));
    const QJsonArray lemmas = entry["word"][0]["lemmas"].toArray();

    QStringList phrases{phrase};
    for (const QString& owner : QStringList{"one's", "sb's", "someone's"}) {
        // In "take to her" she owns nothing.
        if (const QString filed = withAnyOwner(phrase, owner); !filed.endsWith(owner))
            phrases.append(filed);
    }
    phrases.removeDuplicates();
    for (const QString& filed : phrases) {
        auto id = index_.find(filed);
        for (const QJsonValue& lemma : lemmas)
            id = id ? id : index_.findWord(lemma["word"].toString() + filed.sliced(filed.indexOf(u' ')));
        if (id)
            return id;
    }
    return {};
}

QString Speller::withAnyOwner(const QString& key, const QString& owner)
{
    if (!key.contains(u' '))
        return key;
    static const QStringList owners{"my", "your", "his", "her", "its", "our", "their"};
    static const QStringList selves{"myself", "yourself",  "himself",    "herself",
                                    "itself", "ourselves", "yourselves", "themselves"};
    QStringList words = key.split(u' ');
    for (QString& word : words) {
        if (owners.contains(word))
            word = owner;
        else if (selves.contains(word))
            word = "oneself";
    }
    return words.join(u' ');
}

std::vector<WordIndex::Id> Speller::corrections(const QString& text) const
{
    const QString key = lookupKey(withoutOuterPunctuation(text));
    const auto known = findInRunningText(text);
    if (known &&
        (index_.typoData().contains(*known) || index_.find(key) != known || key.contains(u' ') || text.isUpper()))
        return {};

    std::vector<WordIndex::Id> ids;
    for (const Candidate& each : candidates(key)) {
        if ((!known || isEvident(each)) && std::ranges::find(ids, each.id) == ids.end())
            ids.push_back(each.id);
    }
    ids.resize(std::min(ids.size(), known ? kMostDoubts : kMostCorrections));
    return ids;
}

void Speller::putMeantFirst(const QString& key, std::vector<WordIndex::Id>& found) const
{
    if (found.empty() || key.contains(u' ') || key.contains(u'-'))
        return;
    const auto rarity = [this](WordIndex::Id id) { return index_.typoData().rarity(id).value_or(kUnheardOf); };
    const bool isWhole = index_.find(key) == found[0];
    if (isWhole && rarity(found[0]) <= OfflineTypoData::rarityOf(kWordsWorthLearning))
        return;
    const auto next = found.begin() + isWhole;
    if (next != found.end() && rarity(*next) <= OfflineTypoData::rarityOf(kCommonWords)) {
        if (rarity(found[0]) - rarity(*next) >= kMuchRarer)
            std::iter_swap(found.begin(), next);
        return;
    }
    if (isWhole && rarity(found[0]) < kUnheardOf)
        return;

    const Candidates meant = candidates(key);
    const int likeliest = rarity(*std::ranges::min_element(found, {}, rarity));
    if (meant.empty() || !isEvident(meant.front()) || meant.front().score >= likeliest)
        return;
    // "treehouse" is a word, though more people write two.
    const bool isParted = index_.summary(meant.front().id).word.contains(u' ');
    found.insert(isParted ? next : found.begin(), meant.front().id);
}

Speller::Candidates Speller::candidates(const QString& key) const
{
    Candidates found = key.contains(u' ') ? correctPhrase(key.split(u' ')) : index_.typoData().candidates(key);
    std::ranges::copy(wordsRunTogether(key), std::back_inserter(found));
    std::ranges::stable_sort(found, {}, &Candidate::score);
    return found;
}

std::uint32_t Speller::rankOf(const QString& key) const
{
    const auto id = index_.find(key);
    return id ? index_.rank(*id) : std::uint32_t(index_.size());
}

Speller::Candidates Speller::wordsRunTogether(const QString& key) const
{
    Candidates found;
    for (qsizetype at = 1; at + 1 < key.size() && std::size_t(key.size()) <= Misspelling::kLongestWord; ++at) {
        if (const auto id = index_.find(QString(key).insert(at, u' '))) {
            const std::uint32_t rarer = std::max(rankOf(key.first(at)), rankOf(key.sliced(at)));
            found.push_back({*id, kMissingBlank, kMissingBlank + OfflineTypoData::rarityOf(3 * rarer)});
        }
    }
    return found;
}

/// One wrong word, or one blank too many.
Speller::Candidates Speller::correctPhrase(const QStringList& words) const
{
    if (words.size() > kLongestPhrase)
        return {};
    Candidates found;
    if (const auto id = index_.find(words.join(QString())))
        found.push_back({*id, kMissingBlank, kMissingBlank + OfflineTypoData::rarityOf(index_.rank(*id))});

    const qsizetype rarest =
        std::ranges::max_element(words, {}, [this](const QString& word) { return rankOf(word); }) - words.begin();
    for (const Candidate& word : index_.typoData().candidates(words[rarest])) {
        QStringList mended = words;
        mended[rarest] = lookupKey(index_.summary(word.id).word);
        if (const auto id = findInRunningText(mended.join(u' ')))
            found.push_back({*id, word.cost, word.score});
    }
    return found;
}
