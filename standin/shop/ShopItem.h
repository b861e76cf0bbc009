#pragma once

#include <QStringList>

#include <functional>
#include <vector>

namespace standin {

/// Something that the stand-in's shop offers.
struct ShopItem {
    enum class Kind { Book, Card, Account };
    /// The zip file of the item's present version, or of its trial copy.
    using Packer = std::function<QByteArray(const ShopItem& item, bool trial)>;

    QString id;
    QString title;
    QString author;
    Kind kind = Kind::Book;
    QString typeName = "电子书";
    /// The ids of the categories and lists that show it.
    QStringList lists;
    /// One line, and the longer text in HTML.
    QString summary;
    QString description;
    QString press;
    /// Names of pictures, for StoreService::pictureUrl.
    QString cover;
    QStringList previews;
    /// Lines such as "语言：英文".
    QStringList facts;
    QString sizeName;
    QString sizeContent;
    double amount = 0;
    double originAmount = 0;
    double rating = 0;
    int ratings = 0;
    /// Why it is recommended.
    QString reason;
    int version = 1;
    /// A second version appears as soon as the first has been downloaded, so that there is an update to see.
    bool isRevisedAfterDownload = false;
    /// Those of a series, which has no package of its own.
    std::vector<ShopItem> parts;
    Packer pack;
};

/// A category, or with a picture one of the lists that the catalogue's banner promotes.
struct ShopList {
    QString id;
    QString name;
    QString description;
    QString picture;
    /// A page that the banner leads to instead, as a path on the stand-in.
    QString link;
};

} // namespace standin
