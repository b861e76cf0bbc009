#pragma once

#include "bookslegacy/model/Feed.h"

/// The stored keys of what only the reading service has, as in StoredKeys.
namespace Rosk {

QString fields(auto& key, Feed& feed)
{
    key("title", feed.title);
    key("updated", feed.updated);
    key("author", feed.author);
    key("roskEntryStatus", feed.roskEntryStatus);
    key("templateParam", feed.templateParam);
    return "Feed";
}

QString fields(auto& key, Font& font)
{
    key("name", font.name);
    key("desc", font.desc);
    key("fontFamily", font.fontFamily);
    key("url", font.url);
    key("length", font.length);
    key("md5", font.md5);
    key("auto", font.shouldAuto);
    key("previewHeight", font.previewHeight);
    key("previewWidth", font.previewWidth);
    key("previewHref", font.previewHref);
    return "Font";
}

} // namespace Rosk
