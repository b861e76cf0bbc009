#pragma once

#include "parser/CheckedFile.h"

#include <QStringView>

#include <optional>

/// Rows of texts in the order of their first text, the key. The texts are read where they are mapped.
///
/// Three sections: where each row begins; the rows (each text as its length and its UTF-16 units); and the first units
/// of every key as one number, so that a search reads few rows.
class KeyTable {
public:
    static constexpr std::size_t kSections = 3;

    /// Reads the texts of one row, one after the other.
    class Row {
    public:
        explicit Row(QStringView units) : rest_(units) {}
        /// Empty when the row has no more.
        QStringView next();

    private:
        QStringView rest_;
    };

    class Writer {
    public:
        /// Rows must come in the order of their keys.
        void add(std::initializer_list<QStringView> texts);
        std::vector<QByteArray> finish() const;

    private:
        std::vector<std::uint32_t> starts_{0};
        QString rows_;
        std::vector<std::uint64_t> heads_;
    };

    KeyTable(const CheckedFile& file, std::size_t firstSection);

    std::size_t size() const { return heads_.count<std::uint64_t>(); }
    Row row(std::size_t number) const;
    QStringView key(std::size_t number) const { return row(number).next(); }

    std::optional<std::size_t> find(QStringView key) const;
    /// The first row whose key begins with `prefix`, and the one after the last.
    std::pair<std::size_t, std::size_t> rowsBeginningWith(QStringView prefix) const;

private:
    CheckedFile::Section starts_;
    CheckedFile::Section rows_;
    CheckedFile::Section heads_;
};
