#pragma once

#include <QByteArray>
#include <QFile>

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

/// Thrown by every reader of this folder when a file is missing, cut short or not what was written.
class DamagedFile : public std::runtime_error {
public:
    explicit DamagedFile(const QString& path) : std::runtime_error("damaged file: " + path.toStdString()), path(path) {}
    QString path;
};

/// A mapped file of numbered sections, with a checksum for every page.
///
/// A page is checked when it is first read, so opening costs next to nothing however big the file is, and no byte
/// reaches a caller unchecked. Any number of threads may read at once.
///
///     header | extents of the sections | checksums of the pages | the sections, each aligned to 8 bytes
class CheckedFile {
public:
    /// A view of one section, valid as long as its file.
    class Section {
    public:
        template <class T>
        std::size_t count() const
        {
            return size_ / sizeof(T);
        }

        /// `length` values from the one at `first`.
        template <class T>
        std::span<const T> read(std::size_t first, std::size_t length) const
        {
            if (first > count<T>() || length > count<T>() - first)
                fail();
            return {reinterpret_cast<const T*>(file_->checked(offset_ + first * sizeof(T), length * sizeof(T))),
                    length};
        }

        template <class T>
        T at(std::size_t index) const
        {
            return read<T>(index, 1).front();
        }

        [[noreturn]] void fail() const { file_->fail(); }

    private:
        friend class CheckedFile;
        const CheckedFile* file_ = nullptr;
        std::size_t offset_ = 0;
        std::size_t size_ = 0;
    };

    /// `magic` is eight characters that name the kind of file and the version of its format.
    CheckedFile(const QString& path, QByteArrayView magic);
    static bool write(const QString& path, QByteArrayView magic, const std::vector<QByteArray>& sections);

    Section section(std::size_t number) const;
    void checkAll() const { checked(0, body_.size()); }

private:
    static constexpr std::size_t kPageSize = 4096;

    const uchar* checked(std::size_t offset, std::size_t size) const
    {
        for (std::size_t page = offset / kPageSize; page * kPageSize < offset + size; ++page) {
            if (!sound_[page].load(std::memory_order_relaxed))
                checkPages(page, offset + size);
        }
        return body_.data() + offset;
    }
    /// From page `first` up to byte `end` of the body.
    void checkPages(std::size_t first, std::size_t end) const;
    [[noreturn]] void fail() const;

    struct Extent {
        std::uint64_t offset;
        std::uint64_t size;
    };
    QFile file_;
    std::span<const Extent> extents_;
    std::span<const std::uint32_t> checksums_;
    std::span<const uchar> body_;
    std::unique_ptr<std::atomic<bool>[]> sound_;
};

/// The bytes of `values`, for a section.
template <class Values>
QByteArray sectionOf(const Values& values)
{
    return {reinterpret_cast<const char*>(values.data()), qsizetype(values.size() * sizeof(*values.data()))};
}
