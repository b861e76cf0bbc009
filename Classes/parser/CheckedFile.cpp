/*
 * Writes and maps a file of numbered sections guarded by checksums. The layout is a header, then
 * the extents and page checksums, then the body. Opening verifies the header and those tables
 * only; body pages are verified by checkPages() and then marked in sound_. Every mismatch ends in
 * fail(), which throws.
 */
#include "parser/CheckedFile.h"

#include <QSaveFile>

#include <zlib.h>

#include <bit>
#include <cstring>
#include <sys/mman.h>
#include <unistd.h>

static_assert(std::endian::native == std::endian::little, "numbers and texts are read where they are mapped");

namespace {

/// Of a long read, so many pages are asked of the disk at once.
constexpr std::size_t kPagesAhead = 32;

// 24 bytes, a multiple of 8, so the tables that follow are aligned for reading in place. The
// tables are padded in turn, which aligns the body.
struct Header {
    char magic[8];
    std::uint32_t sections;
    /// Of the extents and the pages' checksums.
    std::uint32_t checksum;
    std::uint64_t bodySize;
};

std::uint32_t checksumOf(const void* data, std::size_t size)
{
    return std::uint32_t(crc32_z(0, static_cast<const Bytef*>(data), size));
}

std::size_t aligned(std::size_t size)
{
    // Rounds up to a multiple of 8: 13 becomes 16, and 16 stays 16.
    return (size + 7) / 8 * 8;
}

void align(QByteArray& bytes)
{
    bytes.append(qsizetype(aligned(bytes.size())) - bytes.size(), '\0');
}

/// Only a hint to the system, which takes it for whole pages of its own size.
void advise(std::span<const uchar> bytes, int advice)
{
    // madvise() wants an address at the start of a page, so the range is stretched back to it:
    // with pages of 4096 bytes, address 5000 is moved back by 904.
    const std::size_t lead = reinterpret_cast<std::uintptr_t>(bytes.data()) % getpagesize();
    madvise(const_cast<uchar*>(bytes.data() - lead), lead + bytes.size(), advice);
}

} // namespace

CheckedFile::CheckedFile(const QString& path, QByteArrayView magic) : file_(path)
{
    // A file that cannot be opened counts as empty, and so fails below like one too short for a
    // header.
    const std::size_t size = file_.open(QIODevice::ReadOnly) ? file_.size() : 0;
    const uchar* bytes = size >= sizeof(Header) ? file_.map(0, qint64(size)) : nullptr;
    if (!bytes)
        fail();
    // A search jumps about. Left to guess, the system reads megabytes around each place, and soon the whole file.
    advise({bytes, size}, MADV_RANDOM);
    const auto& header = *reinterpret_cast<const Header*>(bytes);
    // Bounding bodySize by the file's size first keeps the sums below from overflowing.
    if (QByteArrayView(header.magic, sizeof header.magic) != magic || header.bodySize > size)
        fail();

    const std::size_t pages = (header.bodySize + kPageSize - 1) / kPageSize;
    const std::size_t tablesSize = aligned(header.sections * sizeof(Extent) + pages * sizeof(std::uint32_t));
    const uchar* tables = bytes + sizeof(Header);
    // The sizes must add up exactly, so a file cut short or with something appended is refused.
    // This has to be tested before the checksum, which reads tablesSize bytes.
    if (sizeof(Header) + tablesSize + header.bodySize != size || checksumOf(tables, tablesSize) != header.checksum)
        fail();

    extents_ = {reinterpret_cast<const Extent*>(tables), header.sections};
    checksums_ = {reinterpret_cast<const std::uint32_t*>(tables + extents_.size_bytes()), pages};
    body_ = {tables + tablesSize, header.bodySize};
    // All flags start as false: no page of the body has been checked yet.
    sound_ = std::make_unique<std::atomic<bool>[]>(pages);
}

bool CheckedFile::write(const QString& path, QByteArrayView magic, const std::vector<QByteArray>& sections)
{
    QByteArray body;
    std::vector<Extent> extents;
    for (const QByteArray& section : sections) {
        // The extent keeps the true size, and the padding comes after it. Sections of 5 and 3
        // bytes get offsets 0 and 8, in a body of 16.
        extents.push_back({std::uint64_t(body.size()), std::uint64_t(section.size())});
        body += section;
        align(body);
    }
    const std::size_t bodySize = body.size();
    std::vector<std::uint32_t> checksums;
    for (std::size_t offset = 0; offset < bodySize; offset += kPageSize)
        checksums.push_back(checksumOf(body.constData() + offset, std::min(kPageSize, bodySize - offset)));
    // Padded before the checksum is taken, since the reader sums the padding as well.
    QByteArray tables = sectionOf(extents) + sectionOf(checksums);
    align(tables);

    Header header{{}, std::uint32_t(sections.size()), checksumOf(tables.constData(), tables.size()), bodySize};
    Q_ASSERT(magic.size() == sizeof header.magic);
    std::memcpy(header.magic, magic.data(), sizeof header.magic);

    // Writes to a temporary file that takes the place of the old one only on commit(). A failed
    // write makes commit() fail, so the writes below need no checks of their own.
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    file.write(reinterpret_cast<const char*>(&header), sizeof header);
    file.write(tables);
    file.write(body);
    return file.flush() && file.commit();
}

CheckedFile::Section CheckedFile::section(std::size_t number) const
{
    if (number >= extents_.size())
        fail();
    const auto [offset, size] = extents_[number];
    // Numbers are read where they lie, hence the aligned offset. The offset is compared before the
    // subtraction, which could otherwise wrap round.
    if (offset != aligned(offset) || offset > body_.size() || size > body_.size() - offset)
        fail();
    Section section;
    // The section points back to this object, which must therefore outlive it and stay where it
    // is.
    section.file_ = this;
    section.offset_ = offset;
    section.size_ = size;
    return section;
}

// Takes a page number for first but a byte offset in the body for end, which must not lie beyond
// the body.
void CheckedFile::checkPages(std::size_t first, std::size_t end) const
{
    for (std::size_t page = first; page * kPageSize < end; ++page) {
        const auto rest = body_.subspan(page * kPageSize);
        // Offsets the MADV_RANDOM of the constructor for long reads: every 32 pages the next 32
        // are requested, or as many as are still wanted. A read within one page asks for nothing.
        if (const std::size_t wanted = end - page * kPageSize; wanted > kPageSize && (page - first) % kPagesAhead == 0)
            advise(rest.first(std::min(wanted, kPagesAhead * kPageSize)), MADV_WILLNEED);
        if (checksumOf(rest.data(), std::min(kPageSize, rest.size())) != checksums_[page])
            fail();
        // Set only after the page has passed. Relaxed order is enough, because the flag publishes
        // no other data; at worst two threads check the same page.
        sound_[page].store(true, std::memory_order_relaxed);
    }
}

void CheckedFile::fail() const
{
    // Callers count on this never returning: they go on to use what they have just tested.
    throw DamagedFile(file_.fileName());
}
