#pragma once

#include "standin/shop/ShopItem.h"

#include <optional>

/// Where the shop's goods come from: what the build has made from data/shop, and a person's own folder.
namespace standin::Stock {

struct Catalogue {
    QList<ShopList> lists;
    std::vector<ShopItem> items;
};

Catalogue catalogue();
/// Their ids follow from the files' names, so that they stay the same from run to run.
std::vector<ShopItem> booksOfFolder(const QString& folder, const QString& listId);

/// A PNG file of the shop or of the home feed.
std::optional<QByteArray> picture(const QString& name);

/// A package as the store delivers an e-book: a zip file around the book's file.
QByteArray packageOfBook(const QString& fileName, const QByteArray& book);

} // namespace standin::Stock
