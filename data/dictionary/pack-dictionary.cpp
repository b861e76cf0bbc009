// Turns the lines that the recipes of this folder write to its input into the app's files. Fields are parted by tabs.
//
//   pack-dictionary index FOLDER    word, rank, short definition, British, American, general phonetics, JSON,
//                                   place in the spelling table
//   pack-dictionary entries FILE    word, JSON
//   pack-dictionary sounds FILE     word, MP3 as Base64

#include "parser/DictPack.h"
#include "parser/LookupKey.h"
#include "parser/WordIndex.h"

#include <iostream>

namespace {

/// False when the input does not close with an empty line, as it does unless the recipe broke off.
bool readLines(qsizetype fieldCount, const std::function<void(const QByteArrayList&)>& take)
{
    std::ios::sync_with_stdio(false);
    for (std::string line; std::getline(std::cin, line);) {
        const QByteArrayList fields = QByteArray::fromStdString(line).split('\t');
        if (fields.size() != fieldCount)
            return line.empty();
        take(fields);
    }
    return false;
}

bool packIndex(const QString& folder)
{
    std::vector<WordIndex::Source> words;
    const auto take = [&](const QByteArrayList& f) {
        words.push_back({f[0], f[2], f[3], f[4], f[5], f[1].toUInt(), f[6], f[7].toUInt()});
    };
    return readLines(8, take) && WordIndex::write(folder, words);
}

bool packItems(const QString& path, bool base64)
{
    std::map<QString, QByteArray> items;
    const auto take = [&](const QByteArrayList& f) {
        items.emplace(lookupKey(QString::fromUtf8(f[0])), base64 ? QByteArray::fromBase64(f[1]) : f[1]);
    };
    return readLines(2, take) && DictPack::write(path, items);
}

} // namespace

int main(int argc, char** argv)
{
    const std::string_view kind = argc == 3 ? argv[1] : "";
    if (kind != "index" && kind != "entries" && kind != "sounds") {
        std::cerr << "usage: pack-dictionary index|entries|sounds TARGET\n";
        return 2;
    }
    const QString target = QFile::decodeName(argv[2]);
    if (kind == "index" ? packIndex(target) : packItems(target, kind == "sounds"))
        return 0;
    std::cerr << "pack-dictionary: could not make " << argv[2] << '\n';
    return 1;
}
