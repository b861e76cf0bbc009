#include "parser/DictPack.h"

#include "parser/LookupKey.h"

namespace {
constexpr QByteArrayView kMagic = "KLDPAK01";
}

DictPack::DictPack(const QString& path) : file_(path, kMagic), keys_(file_, 0), items_(file_, KeyTable::kSections) {}

bool DictPack::write(const QString& path, const std::map<QString, QByteArray>& items)
{
    KeyTable::Writer keys;
    BlockTable::Writer blocks;
    for (const auto& [key, item] : items) {
        keys.add({key});
        blocks.add(item);
    }
    std::vector<QByteArray> sections = keys.finish();
    std::ranges::move(blocks.finish(), std::back_inserter(sections));
    return CheckedFile::write(path, kMagic, sections);
}

QByteArray DictPack::find(QStringView word) const
{
    const auto row = keys_.find(lookupKey(word));
    return row ? items_.item(*row) : QByteArray();
}
