/*
 * Packs numbered items into zlib blocks and finds one again by unpacking just the block that holds
 * it. The writer gathers items in open_, compresses them once they reach the usual size, and notes
 * where the next block begins. The reader searches those notes for the block, then walks from item
 * to item by their sizes. finish() must be called last, as it closes the block still open.
 */
#include "parser/BlockTable.h"

#include <QtEndian>

#include <zlib.h>

#include <algorithm>

namespace {

/// Big enough to compress well, small enough to unpack in some 50 microseconds.
constexpr qsizetype kUsualBlockSize = 24 * 1024;
/// A downloaded pack may claim anything.
constexpr std::uint32_t kGreatestBlockSize = 16 * 1024 * 1024;
constexpr qsizetype kSizeField = sizeof(std::uint32_t);

// Written in the machine's own byte order, which CheckedFile requires to be little-endian.
void appendSize(QByteArray& bytes, qsizetype size)
{
    const auto value = std::uint32_t(size);
    bytes.append(reinterpret_cast<const char*>(&value), kSizeField);
}

/// Empty when the block is not sound.
QByteArray unpack(std::span<const uchar> block)
{
    // The claimed size is checked before any memory is reserved for it.
    if (block.size() < kSizeField || qFromUnaligned<std::uint32_t>(block.data()) > kGreatestBlockSize)
        return {};
    uLongf size = qFromUnaligned<std::uint32_t>(block.data());
    QByteArray bytes(qsizetype(size), Qt::Uninitialized);
    const int status =
        uncompress(reinterpret_cast<Bytef*>(bytes.data()), &size, block.data() + kSizeField, block.size() - kSizeField);
    // uncompress() sets size to what it really wrote, so a block that yields less than it claims
    // is refused too.
    return status == Z_OK && qsizetype(size) == bytes.size() ? bytes : QByteArray();
}

} // namespace

void BlockTable::Writer::add(QByteArrayView item)
{
    appendSize(open_, item.size());
    open_ += item;
    ++items_;
    // Tested after adding, so an item is never split and a block may exceed the usual size: 30,000
    // bytes in an empty block make 30,004 with the size field, and the block closes at once.
    if (open_.size() >= kUsualBlockSize)
        closeBlock();
}

std::vector<QByteArray> BlockTable::Writer::finish()
{
    if (!open_.isEmpty())
        closeBlock();
    return {sectionOf(blocks_), compressed_};
}

void BlockTable::Writer::closeBlock()
{
    // The most that zlib can need for this input; compress() then sets size to the bytes used.
    uLongf size = compressBound(open_.size());
    QByteArray block(qsizetype(size), Qt::Uninitialized);
    if (compress(reinterpret_cast<Bytef*>(block.data()), &size, reinterpret_cast<const Bytef*>(open_.constData()),
                 open_.size()) != Z_OK)
        throw std::bad_alloc();
    appendSize(compressed_, open_.size());
    compressed_.append(block.constData(), qsizetype(size));
    // The end of this block is the start of the next, so the table always has one entry more than
    // there are blocks. That last entry bounds the last block.
    blocks_.push_back({items_, std::uint32_t(compressed_.size())});
    open_.resize(0);
}

BlockTable::BlockTable(const CheckedFile& file, std::size_t firstSection)
    : blocks_(file.section(firstSection)), compressed_(file.section(firstSection + 1))
{
}

QByteArray BlockTable::item(std::size_t number) const
{
    const auto blocks = blocks_.read<Block>(0, blocks_.count<Block>());
    // Finds the first block that begins after the item. With entries {0, 0}, {10, 500} and {25,
    // 900}, item 12 stops at the third, so its block is the second, bytes 500 to 900. Item 25 runs
    // off the end and fails.
    const auto next = std::ranges::upper_bound(blocks, number, {}, [](Block b) { return std::size_t(b.firstItem); });
    if (next == blocks.begin() || next == blocks.end())
        blocks_.fail();
    const Block block = next[-1];
    const QByteArray bytes = unpack(compressed_.read<uchar>(block.offset, next->offset - block.offset));

    QByteArrayView rest = bytes;
    for (std::size_t current = block.firstItem; rest.size() >= kSizeField; ++current) {
        const qsizetype size = qFromUnaligned<std::uint32_t>(rest.data());
        // A size that runs past the block would make the slices below invalid.
        if (size > rest.size() - kSizeField)
            break;
        if (current == number)
            return rest.sliced(kSizeField, size).toByteArray();
        rest = rest.sliced(kSizeField + size);
    }
    // Reached when the block was not sound, which leaves it empty, or when it ends before the
    // item.
    compressed_.fail();
}
