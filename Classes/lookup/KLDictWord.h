#pragma once

#include <QJsonObject>
#include <QString>

#include <functional>

/// One word as a lookup found it. Its result-page model is described in docs/dictionary-entries.md.
struct KLDictWord {
    /// The head word as the dictionary spells it.
    QString word;
    /// The short definition: meaning lines joined by the two characters backslash and n.
    QString trs;
    /// General (pinyin for Chinese words), British and American phonetics; those of the built-in dictionary come
    /// without brackets.
    QString phone, ukphone, usphone;
    /// The keys of the three pronunciations; empty when there is none.
    QString speech, ukspeech, usspeech;
    /// Reads the full entry as JSON text. Suggestions are made by the dozen and few are opened, so it is read on
    /// demand.
    std::function<QString()> jsonTrs;

    bool hasDefinition() const;
    QStringList definitionLines() const;

    /// "ec" for a word with a Latin letter, a digit or "|", else "ce".
    QString dictionaryId() const;
    /// The result-page model under its dictionary id; empty for an empty word.
    QJsonObject toJson() const;
    QString toJsonString() const;
};
