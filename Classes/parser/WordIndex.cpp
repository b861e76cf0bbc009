#include "parser/WordIndex.h"

#include "parser/LookupKey.h"

#include <QDir>

#include <algorithm>
#include <future>

namespace {

constexpr QByteArrayView kIndexMagic = "KLDIDX02";
constexpr QByteArrayView kBlocksMagic = "KLDBLK01";
constexpr std::size_t kEntriesInBlockFile = 0x20000;

QString blockFilePath(const QString& folder, std::size_t number)
{
    return folder + '/' + QString::number(number, 16) + ".kld";
}

struct Filed {
    QString key;
    const WordIndex::Source* source;
};

std::vector<Filed> fileByKey(const std::vector<WordIndex::Source>& words)
{
    std::vector<Filed> filed;
    for (const WordIndex::Source& word : words)
        filed.push_back({lookupKey(word.word), &word});
    std::erase_if(filed, [](const Filed& word) { return word.key.isEmpty(); });
    std::ranges::stable_sort(filed, [](const Filed& a, const Filed& b) {
        return std::tie(a.key, a.source->rank) < std::tie(b.key, b.source->rank);
    });
    const auto repeats = [](const Filed& a, const Filed& b) {
        const QString &first = a.source->word, &second = b.source->word;
        return a.key == b.key && (first == second || first.compare(second, Qt::CaseInsensitive) != 0);
    };
    filed.erase(std::unique(filed.begin(), filed.end(), repeats), filed.end());
    return filed;
}

bool writeBlockFile(const QString& path, std::span<const Filed> words)
{
    BlockTable::Writer blocks;
    for (const Filed& word : words)
        blocks.add(word.source->json);
    return CheckedFile::write(path, kBlocksMagic, blocks.finish());
}

bool writeIndex(const QString& path, const std::vector<Filed>& words)
{
    KeyTable::Writer keys;
    std::vector<std::uint32_t> ranks;
    OfflineTypoData::Writer typoData;
    for (const auto& [key, source] : words) {
        const QStringView spelling = source->word == key ? QStringView() : source->word;
        keys.add({key, source->trs, spelling, source->ukphone, source->usphone, source->phone});
        if (source->spellingPlace > 0)
            typoData.add(WordIndex::Id(ranks.size()), key, source->spellingPlace);
        ranks.push_back(source->rank);
    }
    std::vector<QByteArray> sections = keys.finish();
    sections.push_back(RankTree::build(ranks));
    std::ranges::move(typoData.finish(), std::back_inserter(sections));
    return CheckedFile::write(path, kIndexMagic, sections);
}

} // namespace

WordIndex::WordIndex(const QString& folder)
    : file_(indexPath(folder), kIndexMagic), keys_(file_, 0), ranks_(file_.section(KeyTable::kSections)),
      typoData_(file_, KeyTable::kSections + 1)
{
    for (std::size_t number = 0; number * kEntriesInBlockFile < size(); ++number)
        blockFiles_.push_back(std::make_unique<CheckedFile>(blockFilePath(folder, number), kBlocksMagic));
}

bool WordIndex::write(const QString& folder, const std::vector<Source>& words)
{
    if (!QDir().mkpath(folder))
        return false;
    const std::vector<Filed> filed = fileByKey(words);
    std::vector<std::future<bool>> written;
    for (std::size_t first = 0; first < filed.size(); first += kEntriesInBlockFile) {
        const auto part = std::span(filed).subspan(first, std::min(kEntriesInBlockFile, filed.size() - first));
        written.push_back(std::async(std::launch::async, writeBlockFile, blockFilePath(folder, written.size()), part));
    }
    return std::ranges::all_of(written, &std::future<bool>::get) && writeIndex(indexPath(folder), filed);
}

std::optional<WordIndex::Id> WordIndex::find(QStringView key) const
{
    return keys_.find(key);
}

std::optional<WordIndex::Id> WordIndex::findWord(QStringView word) const
{
    const QString key = lookupKey(word);
    const std::optional<Id> best = find(key);
    for (Id id = best.value_or(size()); id < size() && keys_.key(id) == key; ++id) {
        if (summary(id).word == word.trimmed())
            return id;
    }
    return best;
}

std::size_t WordIndex::suggest(QStringView prefix, std::span<Id> ids) const
{
    if (prefix.isEmpty() || ids.empty())
        return 0;
    const auto [first, last] = keys_.rowsBeginningWith(prefix);
    if (first == last || keys_.key(first) != prefix)
        return ranks_.findBest(first, last, ids);
    ids.front() = Id(first);
    return 1 + ranks_.findBest(first + 1, last, ids.subspan(1));
}

WordIndex::Summary WordIndex::summary(Id id) const
{
    KeyTable::Row row = keys_.row(id);
    const QStringView key = row.next();
    const QStringView trs = row.next();
    const QStringView spelling = row.next();
    return {spelling.isEmpty() ? key : spelling, trs, row.next(), row.next(), row.next()};
}

QByteArray WordIndex::entry(Id id) const
{
    return BlockTable(*blockFiles_.at(id / kEntriesInBlockFile), 0).item(id % kEntriesInBlockFile);
}
