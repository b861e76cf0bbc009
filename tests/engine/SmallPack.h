#pragma once

#include "engine/TransEngineApi.h"
#include "engine/writer/PackWriter.h"
#include "engine/writer/TrieWriter.h"

#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>

/// A pair made on the spot in a folder of its own: change the members, then write() or translate().
///
/// As it comes, the first score of a phrase pair and the language model weigh 1, a jump costs 0.1 a position, and
/// every target word that `ngrams` does not mention has the probability 0.1.
class SmallPack {
public:
    explicit SmallPack(std::string pair = "e2c") : pair(std::move(pair))
    {
        // Two blanks, which a careless reader of the configuration's paths would turn into one.
        std::string name = std::filesystem::temp_directory_path() / "small  pack-XXXXXX";
        dir = mkdtemp(name.data());
    }
    ~SmallPack() { std::filesystem::remove_all(dir); }
    SmallPack(const SmallPack&) = delete;

    std::filesystem::path file(const std::string& name) const { return dir / pair / name; }

    void write() const
    {
        std::filesystem::remove_all(dir / pair);
        std::filesystem::create_directories(dir / pair);
        for (const std::string suffix : {".white", ".black", ".head"})
            trans::writeFile(file(pair + suffix), "");
        for (const auto& [name, text] : lists)
            trans::writeFile(file(name), text);
        trans::writeModels(phrases, unigrams() + ngrams, file(pair));
        seal();
    }

    /// Lists the files as they are now, as the maker of a bad pack would.
    void seal() const
    {
        trans::writeConfig("[dir]\n" + pair + "\n[param]\n0.1\n0\n0\n1\n1\n0\n-1\ntrue\ntrue\n" + sections, pair, dir);
    }

    std::string translate(std::string_view text, const std::vector<std::string>& switches = {}) const
    {
        write();
        trans::TransEngineApi engine(dir);
        EXPECT_EQ(engine.loadPair(pair, switches), trans::Status::Ok);
        return engine.translate(text, pair).text;
    }

    static std::string read(const std::filesystem::path& path)
    {
        return (std::ostringstream() << std::ifstream(path).rdbuf()).str();
    }

    std::string pair;
    std::filesystem::path dir;
    std::string phrases = "a ||| 甲 ||| 0 0\nb ||| 乙 ||| 0 0\nc ||| 丙 ||| 0 0\nd ||| 丁 ||| 0 0\n"
                          ". ||| 。 ||| 0 0\n, ||| ， ||| 0 0\n( ||| （ ||| 0 0\n) ||| ） ||| 0 0\n";
    std::string ngrams;
    std::string sections;
    std::map<std::string, std::string> lists = {
        {"HONORIFICS", "Mr.\n"}, {"t2s.properties", "書书\n"}, {"pinyin.utf8", "zhang 张\n"}, {"engWord.dic", "I\n"},
        {"engBiWord.dic", ""},   {"frWord.dic", ""},           {"frBiWord.dic", ""}};

private:
    std::string unigrams() const
    {
        std::set<std::string> words = {"<s>", "</s>"};
        std::istringstream lines(phrases);
        for (std::string line; std::getline(lines, line);) {
            std::istringstream target(line.substr(line.find("|||") + 3));
            for (std::string word; target >> word && word != "|||";)
                words.insert(word);
        }
        std::string text = "\\1-grams:\n";
        for (const std::string& word : words)
            text += "-1 " + word + "\n";
        return text;
    }
};
