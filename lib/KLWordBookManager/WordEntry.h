#pragma once

#include <QList>
#include <QString>

/// A saved word as the screens get it.
struct WordEntry {
    QString word;
    /// The explanation: the phonetic in brackets, then the lines of the definition, each after a `separator`.
    QString intp;

    /// A backslash and an "n", not a line feed.
    static constexpr QStringView kSeparator = u"\\n";

    static QString explanation(const QString& phonetic, const QString& definition);

    /// As stored, brackets included; empty when there is none.
    QString phonetic() const;
    /// With `lineBreak` in place of every separator inside it.
    QString definition(const QString& lineBreak) const;

    bool operator==(const WordEntry&) const = default;
};

enum class WordOrder { Alphabetical, ByDate };

/// Which words a list holds, and how it is grouped.
struct WordFilter {
    /// Empty for all words.
    QString tag;
    WordOrder order = WordOrder::Alphabetical;

    bool operator==(const WordFilter&) const = default;
};

/// The words of one day ("yyyy-MM-dd") or of one initial.
struct WordGroup {
    QString key;
    QList<WordEntry> words;
};

/// Days run from the newest; initials run " ", "#", "A" to "Z", "a" to "z".
using WordGroups = QList<WordGroup>;

/// The initial under which a word is filed: a capital for a Latin letter, the lower-case initial of the pinyin for a
/// Chinese character (a space if it has no known reading), and "#" for anything else.
QString getFirstCharCategory(const QString& word);
