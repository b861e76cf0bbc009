#pragma once

#include <QString>

/// One entry of the home feed: a card, a slide of the header, or an order to take cards away.
struct IndexDataItem {
    /// The numbers are stored.
    enum class Type { Daily, Article, Book, Other, Clear, ClearById, SecondFrame, ThirdFrame, App };

    QString item_id;
    /// The day that it belongs to, as "yyyy-MM-dd"; empty for a card that is pinned to the top.
    QString date;
    Type type = Type::Other;
    /// The server's word for the type.
    QString type_name;
    QString en_desc;
    QString cn_desc;
    QString img_url;
    /// The page to open, or a daily sentence's sound.
    QString target_url;
    /// A page to show under a daily sentence.
    QString ad_url;
    /// Of the sound, in KB.
    QString data_size;
    /// The source, as a card names it.
    QString display_name;
    QString info_time;
    int version = 0;
    bool injectJS = false;
    bool isViewed = false;
    /// When it was last shown, in seconds since 1970. For the statistics; not stored.
    int tag = 0;

    bool isFrame() const { return type == Type::SecondFrame || type == Type::ThirdFrame; }
    /// Lists run from the lightest to the heaviest: items without a time by their type, then the latest first.
    quint32 sortWeight() const;

    bool operator==(const IndexDataItem&) const = default;
};
