/*
 * Converts between QVariant trees and the nodes of libplist, one recursive function for each
 * direction. XML is read through libplist and binary data by BinaryPropertyList, while both
 * formats are written through libplist. Nodes and buffers from the C library are put into owners
 * at once, so the early returns free them.
 */
#include "core/PropertyList.h"

#include "core/BinaryPropertyList.h"

#include <QDateTime>

#include <memory>
#include <plist/plist.h>

namespace {

using Node = std::unique_ptr<void, decltype(&plist_free)>;

// For memory that libplist allocates with malloc and leaves to the caller.
template <class T>
using Allocated = std::unique_ptr<T, decltype([](T* memory) { std::free(memory); })>;

/// Dates count from the start of 2001.
constexpr qint64 kEpochSeconds = 978307200;
// Bounds the recursion of fromNode(), so that deeply nested input cannot exhaust the stack. The
// root has depth 0, and a node at depth 257 reads as an invalid value.
constexpr int kDeepest = 256;

// Turns a libplist getter that writes through a pointer into one that returns its value.
template <class T>
T get(void (*getter)(plist_t, T*), plist_t node)
{
    T value{};
    getter(node, &value);
    return value;
}

QVariant fromNode(plist_t node, int depth);

QVariantMap fromDictionary(plist_t node, int depth)
{
    QVariantMap map;
    const Allocated<void> iterator(get(plist_dict_new_iter, node));
    while (true) {
        char* key = nullptr;
        plist_t value = nullptr;
        plist_dict_next_item(node, iterator.get(), &key, &value);
        const Allocated<char> owned(key);
        // A null value marks the end of the dictionary. The key is a fresh copy in each round,
        // which `owned` frees.
        if (!value)
            return map;
        map.insert(QString::fromUtf8(key), fromNode(value, depth + 1));
    }
}

QVariant fromNode(plist_t node, int depth)
{
    std::uint64_t length = 0;
    switch (depth > kDeepest ? PLIST_NONE : plist_get_node_type(node)) {
    case PLIST_BOOLEAN: return get(plist_get_bool_val, node) != 0;
    // The node holds an unsigned number, so one above the range of qint64 turns negative: 2^64-1
    // reads as -1.
    case PLIST_UINT: return qint64(get(plist_get_uint_val, node));
    case PLIST_REAL: return get(plist_get_real_val, node);
    case PLIST_UID: return QVariant::fromValue(PropertyList::Uid{get(plist_get_uid_val, node)});
    case PLIST_STRING: return QString::fromUtf8(plist_get_string_ptr(node, &length));
    case PLIST_DATA: {
        const char* bytes = plist_get_data_ptr(node, &length);
        // The pointer leads into the node, so the bytes are copied to outlast it.
        return QByteArray(bytes, qsizetype(length));
    }
    case PLIST_DATE: {
        std::int32_t seconds = 0;
        std::int32_t microseconds = 0;
        plist_get_date_val(node, &seconds, &microseconds);
        // Zero seconds and 500000 microseconds give 978307200500 milliseconds since 1970. The
        // constant is 64 bits wide, which keeps the sum and the product from overflowing.
        return QDateTime::fromMSecsSinceEpoch((seconds + kEpochSeconds) * 1000 + qRound(microseconds / 1000.0));
    }
    case PLIST_ARRAY: {
        QVariantList list;
        for (std::uint32_t index = 0; index < plist_array_get_size(node); ++index)
            list.append(fromNode(plist_array_get_item(node, index), depth + 1));
        return list;
    }
    case PLIST_DICT: return fromDictionary(node, depth);
    default: return {};
    }
}

// Answers a new node that the caller owns, or null for a value that cannot be stored. Appending a
// node to an array or dictionary hands it over, so only the root has to be freed.
plist_t toNode(const QVariant& value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr: return nullptr;
    case QMetaType::Bool: return plist_new_bool(value.toBool());
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Long:
    case QMetaType::ULong:
    case QMetaType::LongLong:
    case QMetaType::ULongLong: return plist_new_uint(std::uint64_t(value.toLongLong()));
    case QMetaType::Float:
    case QMetaType::Double: return plist_new_real(value.toDouble());
    case QMetaType::QByteArray: return plist_new_data(value.toByteArray().constData(), value.toByteArray().size());
    case QMetaType::QDateTime: {
        const qint64 milliseconds = value.toDateTime().toMSecsSinceEpoch();
        // The reverse of fromNode(): 978307201250 milliseconds become 1 second and 250000
        // microseconds.
        return plist_new_date(std::int32_t(milliseconds / 1000 - kEpochSeconds), milliseconds % 1000 * 1000);
    }
    case QMetaType::QStringList:
    case QMetaType::QVariantList: {
        plist_t array = plist_new_array();
        for (const QVariant& element : value.toList()) {
            // A skipped element leaves no gap, so the later ones move up: 1, invalid, 3 is stored
            // as 1, 3.
            if (plist_t item = toNode(element))
                plist_array_append_item(array, item);
        }
        return array;
    }
    case QMetaType::QVariantHash:
    case QMetaType::QVariantMap: {
        plist_t dictionary = plist_new_dict();
        const QVariantMap map = value.toMap();
        for (const auto& [key, element] : map.asKeyValueRange()) {
            if (plist_t item = toNode(element))
                plist_dict_set_item(dictionary, key.toUtf8(), item);
        }
        return dictionary;
    }
    default:
        // The type number of Uid is not one of the built-in constants, so it cannot be a case
        // label.
        if (value.metaType() == QMetaType::fromType<PropertyList::Uid>())
            return plist_new_uid(value.value<PropertyList::Uid>().value);
        return plist_new_string(value.toString().toUtf8());
    }
}

} // namespace

QVariant PropertyList::parse(const QByteArray& bytes)
{
    if (bytes.startsWith(BinaryPropertyList::kStart))
        return BinaryPropertyList::parse(bytes);
    // The XML reader takes a file that was cut off between two elements for a whole one.
    if (!bytes.trimmed().endsWith("</plist>"))
        return {};
    plist_t root = nullptr;
    plist_from_xml(bytes.constData(), std::uint32_t(bytes.size()), &root);
    // A failed reading leaves the root null, which fromNode() answers with an invalid value.
    const Node owned(root, plist_free);
    return fromNode(root, 0);
}

QByteArray PropertyList::serialize(const QVariant& root, Format format)
{
    const Node node(toNode(root), plist_free);
    if (!node)
        return {};
    char* bytes = nullptr;
    std::uint32_t length = 0;
    (format == Format::Binary ? plist_to_bin : plist_to_xml)(node.get(), &bytes, &length);
    const Allocated<char> owned(bytes);
    // Copies the buffer before `owned` frees it.
    return QByteArray(bytes, length);
}

QVariant PropertyList::read(const QString& path)
{
    return parse(Files::read(path).value_or(QByteArray()));
}

bool PropertyList::write(const QString& path, const QVariant& root, Format format, Files::Access access)
{
    const QByteArray bytes = serialize(root, format);
    // When nothing could be serialized the file is not touched.
    return !bytes.isEmpty() && Files::write(path, bytes, access);
}
