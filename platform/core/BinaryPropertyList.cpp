#include "core/BinaryPropertyList.h"

#include "core/PropertyList.h"

#include <QDateTime>

#include <bit>

namespace {

constexpr std::size_t kTrailer = 32;
constexpr int kDeepest = 256;
/// Dates count from the start of 2001.
constexpr double kEpochSeconds = 978307200;

/// Objects lie one behind the other, and name those inside them by number. Each is read once, however often it is
/// named, so equal texts share their memory, and no list can grow by naming itself.
class Reader {
public:
    explicit Reader(std::string_view bytes) : bytes_(bytes)
    {
        const std::size_t end = bytes.size() - kTrailer;
        offsetSize_ = number(end + 6, 1);
        referenceSize_ = number(end + 7, 1);
        const std::uint64_t count = number(end + 8, 8);
        top_ = number(end + 16, 8);
        offsets_ = number(end + 24, 8);
        isSound_ = offsetSize_ > 0 && offsets_ <= end && count <= (end - offsets_) / offsetSize_;
        objects_.resize(isSound_ ? count : 0);
        states_.resize(objects_.size());
    }

    QVariant read()
    {
        QVariant root = object(top_);
        return isSound_ ? root : QVariant();
    }

private:
    enum class State : char { Unread, Open, Read };

    void fail() { isSound_ = false; }

    /// Numbers are big-endian; 0 where there is none.
    std::uint64_t number(std::uint64_t at, std::uint64_t size)
    {
        std::uint64_t value = 0;
        for (const char byte : take(at, size))
            value = value << 8 | static_cast<unsigned char>(byte);
        return value;
    }

    std::string_view take(std::uint64_t at, std::uint64_t size)
    {
        if (at <= bytes_.size() && size <= bytes_.size() - at)
            return bytes_.substr(at, size);
        fail();
        return {};
    }

    QVariant object(std::uint64_t index)
    {
        if (!isSound_ || index >= objects_.size() || states_[index] == State::Open || depth_ == kDeepest) {
            fail();
            return {};
        }
        if (states_[index] == State::Unread) {
            states_[index] = State::Open;
            ++depth_;
            objects_[index] = readAt(number(offsets_ + index * offsetSize_, offsetSize_));
            --depth_;
            states_[index] = State::Read;
        }
        return objects_[index];
    }

    QVariant readAt(std::uint64_t at)
    {
        const auto marker = unsigned(number(at++, 1));
        const std::uint64_t low = marker & 0xF;
        switch (marker >> 4) {
        case 0x0: return low == 8 || low == 9 ? QVariant(low == 9) : QVariant();
        // The longest have twice the bytes that their value needs.
        case 0x1: return low <= 4 ? qint64(number(at, 1u << low)) : QVariant();
        case 0x2: return real(at, low);
        case 0x3: return date(real(at, low).toDouble());
        case 0x8: return QVariant::fromValue(PropertyList::Uid{number(at, low + 1)});
        default: return low == 0xF ? readLong(marker >> 4, at) : readSized(marker >> 4, at, low);
        }
    }

    /// The size stands before the content, as a number object.
    QVariant readLong(unsigned type, std::uint64_t at)
    {
        const std::uint64_t width = 1u << (number(at, 1) & 0x3);
        return readSized(type, at + 1 + width, number(at + 1, width));
    }

    QVariant readSized(unsigned type, std::uint64_t at, std::uint64_t size)
    {
        // Together they are no longer than the whole, unless some lie over each other to grow without end.
        if (size > bytes_.size() - contentSize_) {
            fail();
            return {};
        }
        contentSize_ += size;
        switch (type) {
        case 0x4: return QByteArray(take(at, size).data(), qsizetype(size));
        case 0x5: return QString::fromUtf8(take(at, size).data(), qsizetype(size));
        case 0x6: return wideText(take(at, size * 2));
        case 0xA: return list(at, size);
        case 0xD: return map(at, size);
        default: return {};
        }
    }

    QVariant real(std::uint64_t at, std::uint64_t low)
    {
        const std::uint64_t bits = number(at, 1u << (low & 0x3));
        return low == 2 ? double(std::bit_cast<float>(std::uint32_t(bits))) : std::bit_cast<double>(bits);
    }

    static QDateTime date(double seconds)
    {
        return QDateTime::fromMSecsSinceEpoch(qRound64((seconds + kEpochSeconds) * 1000));
    }

    static QString wideText(std::string_view bytes)
    {
        QString text(qsizetype(bytes.size() / 2), Qt::Uninitialized);
        for (qsizetype index = 0; index < text.size(); ++index)
            text[index] = QChar(uchar(bytes[2 * index + 1]), uchar(bytes[2 * index]));
        return text;
    }

    QVariant reference(std::uint64_t at, std::uint64_t index)
    {
        return object(number(at + index * referenceSize_, referenceSize_));
    }

    QVariantList list(std::uint64_t at, std::uint64_t size)
    {
        QVariantList values;
        for (std::uint64_t index = 0; index < size && isSound_; ++index)
            values.append(reference(at, index));
        return values;
    }

    /// All the keys, then all the values.
    QVariantMap map(std::uint64_t at, std::uint64_t size)
    {
        QVariantMap values;
        for (std::uint64_t index = 0; index < size && isSound_; ++index)
            values.insert(reference(at, index).toString(), reference(at, size + index));
        return values;
    }

    const std::string_view bytes_;
    std::uint64_t offsetSize_ = 0;
    std::uint64_t referenceSize_ = 0;
    std::uint64_t top_ = 0;
    std::uint64_t offsets_ = 0;
    std::vector<QVariant> objects_;
    std::vector<State> states_;
    std::size_t contentSize_ = 0;
    int depth_ = 0;
    bool isSound_ = true;
};

} // namespace

QVariant BinaryPropertyList::parse(const QByteArray& bytes)
{
    const std::size_t least = std::char_traits<char>::length(kStart) + kTrailer;
    return std::size_t(bytes.size()) < least ? QVariant()
                                             : Reader({bytes.constData(), std::size_t(bytes.size())}).read();
}
