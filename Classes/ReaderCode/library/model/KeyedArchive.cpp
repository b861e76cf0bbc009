/*
 * Instantiates the archive templates for five record types, so that other sources can use them
 * through the header alone. Another type to be encoded and decoded by itself needs its own pair of
 * lines here.
 */
#include "books/model/ArchiveCoding.h"

template QByteArray KeyedArchive::encode(const Column&);
template QByteArray KeyedArchive::encode(const BookCatalog&);
template QByteArray KeyedArchive::encode(const BookReadInfo&);
template QByteArray KeyedArchive::encode(const Bookmark&);
template QByteArray KeyedArchive::encode(const BookMemo&);
template std::optional<Column> KeyedArchive::decode(const QByteArray&);
template std::optional<BookCatalog> KeyedArchive::decode(const QByteArray&);
template std::optional<BookReadInfo> KeyedArchive::decode(const QByteArray&);
template std::optional<Bookmark> KeyedArchive::decode(const QByteArray&);
template std::optional<BookMemo> KeyedArchive::decode(const QByteArray&);
