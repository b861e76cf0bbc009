/*
 * Instantiates the archive templates for entries, feeds and fonts, so that other files can link to
 * them without including their definitions.
 */
#include "books/model/ArchiveCoding.h"
#include "bookslegacy/model/FeedKeys.h"

template QByteArray KeyedArchive::encode(const Rosk::Entry&);
template QByteArray KeyedArchive::encode(const Rosk::Feed&);
template QByteArray KeyedArchive::encode(const Rosk::Font&);
template std::optional<Rosk::Entry> KeyedArchive::decode(const QByteArray&);
template std::optional<Rosk::Feed> KeyedArchive::decode(const QByteArray&);
template std::optional<Rosk::Font> KeyedArchive::decode(const QByteArray&);
