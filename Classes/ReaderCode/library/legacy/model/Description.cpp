/*
 * Writes an entry or a column as text, one line for each field that StoredKeys::fields() reports.
 * textOf() chooses the form by type at compile time and calls itself for lists and nested records.
 */
#include "bookslegacy/model/Description.h"

#include "books/model/StoredKeys.h"

namespace {

template <class T>
QString textOf(T& value)
{
    // bool is an arithmetic type too, so it must be tested first or it would be written as a
    // number.
    if constexpr (std::same_as<T, bool>) {
        return value ? "YES" : "NO";
    } else if constexpr (std::is_arithmetic_v<T>) {
        return QString::number(value);
    } else if constexpr (std::same_as<T, QString>) {
        // Line breaks become blanks, which keeps a field on its one line.
        return value.simplified();
    } else {
        QStringList parts;
        if constexpr (std::ranges::range<T>) {
            for (auto& element : value)
                parts.append(textOf(element));
        } else {
            const auto add = [&]<class Field>(const char* key, Field& field) {
                // Nested records leave out fields with their default value; the top level shows
                // them.
                if (field != Field())
                    parts.append(QString(key) + ": " + textOf(field));
            };
            StoredKeys::fields(add, value);
        }
        return '(' + parts.join(", ") + ')';
    }
}

QString line(const char* name, auto value)
{
    return QString(name) + " = " + textOf(value) + '\n';
}

} // namespace

QString description(const Rosk::Entry& entry)
{
    QString text;
    const auto add = [&](const char* key, const auto& field) { text += line(key, field); };
    // fields() gets a copy it may change, so the caller's entry stays as it is.
    Rosk::Entry copy = entry;
    StoredKeys::fields(add, copy);
    return text;
}

QString description(const Column& column)
{
    // The cast picks the overload for entries; without it this function would call itself without
    // end.
    return line("orderId", column.orderId) + line("isLocalColumn", column.isLocalColumn) +
           line("fileType", int(column.fileType)) + line("bookFileName", column.bookFileName) +
           description(static_cast<const Rosk::Entry&>(column));
}
