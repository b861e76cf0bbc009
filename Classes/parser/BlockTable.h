#pragma once

#include "parser/CheckedFile.h"

/// Numbered byte strings, compressed with zlib in blocks of neighbours.
///
/// Two sections: the first item and the offset of every block; and the blocks, in which each item follows its size.
class BlockTable {
    struct Block {
        std::uint32_t firstItem;
        std::uint32_t offset;
    };

public:
    class Writer {
    public:
        void add(QByteArrayView item);
        std::vector<QByteArray> finish();

    private:
        void closeBlock();

        std::vector<Block> blocks_{{0, 0}};
        QByteArray compressed_;
        QByteArray open_;
        std::uint32_t items_ = 0;
    };

    BlockTable(const CheckedFile& file, std::size_t firstSection);

    QByteArray item(std::size_t number) const;

private:
    CheckedFile::Section blocks_;
    CheckedFile::Section compressed_;
};
