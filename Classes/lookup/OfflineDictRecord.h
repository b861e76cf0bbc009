#pragma once

#include <QVariantMap>

#include <optional>

/// A pack that the dictionary server offers or that is installed: a dictionary, a voice or translation data.
struct OfflineDictRecord {
    enum class Content { Voice = 1, PageModel = 2, Translation = 3 };
    /// What is looked up, and what the answer is written in.
    enum class Language { EnglishChinese, ChineseEnglish, EnglishEnglish, ChineseChinese };
    enum class State { Enabled, Disabled, Damaged };

    QString productId;
    QString name;
    /// The file's name in the folder of installed packs.
    QString file;
    Content content = Content::PageModel;
    Language language = Language::EnglishChinese;
    int version = 0;
    qint64 entries = 0;
    qint64 size = 0;

    State state = State::Enabled;
    /// The server no longer supports this version: it is not consulted until it has been updated.
    bool outdated = false;

    /// As the catalogue and the list of installed packs write it; nothing when it is incomplete or its file name
    /// unsafe.
    static std::optional<OfflineDictRecord> fromMap(const QVariantMap& fields);
    QVariantMap toMap() const;

    bool isUsing() const { return state == State::Enabled && !outdated; }
    /// Whether it is looked up with Latin input, not with Chinese.
    bool isEngDict() const { return language == Language::EnglishChinese || language == Language::EnglishEnglish; }

    bool operator==(const OfflineDictRecord&) const = default;
};
