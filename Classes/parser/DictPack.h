#pragma once

#include "parser/BlockTable.h"
#include "parser/KeyTable.h"

#include <map>

/// A downloadable dictionary or voice pack: one file from words to their JSON entries or MP3 data. Any number of
/// threads may read at once; every operation throws DamagedFile rather than answer wrongly.
class DictPack {
public:
    explicit DictPack(const QString& path);
    /// `items` go by their lookupKey().
    static bool write(const QString& path, const std::map<QString, QByteArray>& items);

    std::size_t size() const { return keys_.size(); }
    /// Empty when the pack does not hold the word.
    QByteArray find(QStringView word) const;
    void checkAll() const { file_.checkAll(); }

private:
    CheckedFile file_;
    KeyTable keys_;
    BlockTable items_;
};
