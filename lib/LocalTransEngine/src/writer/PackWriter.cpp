#include "engine/writer/PackWriter.h"

#include "engine/PackCheck.h"
#include "engine/config/Checksum.h"
#include "engine/config/Fields.h"
#include "engine/config/PackError.h"
#include "engine/text/Words.h"
#include "engine/writer/TrieWriter.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

namespace trans {
namespace {

using Words = std::vector<std::string_view>;

/// Collects words, then numbers them in byte order.
class VocabularyWriter {
public:
    void add(const Words& words)
    {
        for (const std::string_view word : words)
            ids_.try_emplace(word);
    }

    void save(const std::string& path)
    {
        Words sorted;
        for (const auto& [word, id] : ids_)
            sorted.push_back(word);
        std::ranges::sort(sorted);
        std::string text = std::to_string(sorted.size()) + '\n';
        for (LabelId id = 0; const std::string_view word : sorted) {
            ids_[word] = id++;
            text.append(word) += '\n';
        }
        writeFile(path, text);
    }

    /// After save().
    std::vector<LabelId> idsOf(const Words& words) const
    {
        std::vector<LabelId> ids;
        for (const std::string_view word : words)
            ids.push_back(ids_.at(word));
        return ids;
    }

private:
    std::unordered_map<std::string_view, LabelId> ids_;
};

struct PhrasePair {
    Words source;
    Words target;
    std::vector<float> translation;
    std::vector<float> reordering;
};

struct Ngram {
    Words reversed;
    NgramRecord record;
};

float scoreOf(std::string_view text)
{
    const auto score = fields::number<float>(text);
    if (!score)
        throw PackError("Not a score: " + std::string(text));
    return *score;
}

std::vector<float> scoresOf(std::string_view text)
{
    std::vector<float> scores;
    std::ranges::transform(SplitWords(text), std::back_inserter(scores), scoreOf);
    return scores;
}

std::vector<PhrasePair> parsePhrases(std::string_view text)
{
    std::vector<PhrasePair> pairs;
    for (const std::string_view line : fields::split(text, "\n")) {
        if (fields::trim(line).empty())
            continue;
        Words parts = fields::split(line, "|||");
        const bool hasFields = parts.size() == 3 || parts.size() == 4;
        parts.resize(4);
        pairs.push_back({SplitWords(parts[0]), SplitWords(parts[1]), scoresOf(parts[2]), scoresOf(parts[3])});
        const PhrasePair& pair = pairs.back();
        if (!hasFields || pair.source.empty() || pair.translation.size() != pairs.front().translation.size() ||
            pair.reordering.size() != pairs.front().reordering.size())
            throw PackError("Malformed phrase pair: " + std::string(line));
    }
    if (pairs.empty())
        throw PackError("There are no phrase pairs");
    return pairs;
}

/// After a line such as "\2-grams:" stand lines of a probability, that many words, and perhaps a back-off weight.
std::vector<Ngram> parseNgrams(std::string_view text)
{
    std::vector<Ngram> ngrams;
    std::size_t order = 0;
    for (const std::string_view line : fields::split(text, "\n")) {
        const Words words = SplitWords(line);
        if (line.starts_with('\\')) {
            order = fields::number<std::size_t>(line.substr(1, line.find('-') - 1)).value_or(0);
        } else if (order > 0 && !words.empty()) {
            if (words.size() != order + 1 && words.size() != order + 2)
                throw PackError("Malformed n-gram: " + std::string(line));
            const bool hasBackOff = words.size() == order + 2;
            ngrams.push_back({{words.rbegin() + hasBackOff, words.rend() - 1},
                              {scoreOf(words.front()), hasBackOff ? scoreOf(words.back()) : 0}});
        }
    }
    return ngrams;
}

void writePhraseTable(const std::vector<PhrasePair>& pairs, const VocabularyWriter& source,
                      const VocabularyWriter& target, const std::string& path)
{
    std::map<std::vector<LabelId>, std::vector<const PhrasePair*>> bySource;
    for (const PhrasePair& pair : pairs)
        bySource[source.idsOf(pair.source)].push_back(&pair);

    TrieWriter trie;
    const auto writeCount = [&](const auto& list) { trie.write(static_cast<std::uint32_t>(list.size())); };
    const auto writeAll = [&](const auto& list) {
        for (const auto& value : list)
            trie.write(value);
    };
    writeCount(pairs.front().translation);
    writeCount(pairs.front().reordering);
    for (const auto& [key, candidates] : bySource) {
        trie.add(key);
        writeCount(candidates);
        for (const PhrasePair* candidate : candidates) {
            writeCount(candidate->target);
            writeAll(target.idsOf(candidate->target));
            writeAll(candidate->translation);
            writeAll(candidate->reordering);
        }
    }
    trie.save(path);
}

void writeLanguageModel(const std::vector<Ngram>& ngrams, const VocabularyWriter& target, const std::string& path)
{
    // In the tree's order, so that the records that one lookup reads lie on the same pages.
    std::vector<std::pair<std::vector<LabelId>, NgramRecord>> sorted;
    for (const Ngram& ngram : ngrams)
        sorted.emplace_back(target.idsOf(ngram.reversed), ngram.record);
    std::ranges::sort(sorted, [](const auto& a, const auto& b) { return a.first < b.first; });
    TrieWriter trie;
    for (const auto& [key, record] : sorted) {
        trie.add(key);
        trie.write(record);
    }
    trie.save(path);
}

} // namespace

void writeModels(std::string_view phraseText, std::string_view ngramText, const std::filesystem::path& basePath)
{
    const std::vector<PhrasePair> pairs = parsePhrases(phraseText);
    const std::vector<Ngram> ngrams = parseNgrams(ngramText);
    VocabularyWriter source, target;
    for (const PhrasePair& pair : pairs) {
        source.add(pair.source);
        target.add(pair.target);
    }
    for (const Ngram& ngram : ngrams)
        target.add(ngram.reversed);

    const std::string table = basePath.string() + kPhraseTableSuffix;
    source.save(table + kSourceVocabularySuffix);
    target.save(table + kTargetVocabularySuffix);
    writePhraseTable(pairs, source, target, table);
    writeLanguageModel(ngrams, target, basePath.string() + kLanguageModelSuffix);
}

void writeConfig(std::string_view sections, std::string_view pair, const std::filesystem::path& dataDir)
{
    const std::filesystem::path config = configPathOfPair(pair, dataDir);
    std::set<std::filesystem::path> files(std::filesystem::directory_iterator(config.parent_path()), {});
    files.erase(config);
    std::string text = std::string(sections) + "\n[files]\n";
    for (const auto& file : files) {
        text += (pair / file.filename()).string() + ' ' + std::to_string(std::filesystem::file_size(file)) + ' ' +
                checksumOfFile(file) + '\n';
    }
    writeFile(config, text);
}

} // namespace trans
