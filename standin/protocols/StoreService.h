#pragma once

#include "standin/StandIn.h"
#include "standin/shop/ShopItem.h"

#include <QJsonArray>
#include <QSet>

#include <list>

namespace standin {

/// The book store under /carvile/: its API of methods, the recommendations, the pictures and the packages.
///
/// Other protocols add their items, categories and methods through `server.with<StoreService>(…)`.
class StoreService {
public:
    /// Answers the method's result; nothing makes its status a failure.
    using Method = std::function<std::optional<QJsonValue>(const Request&, const QJsonObject& params)>;
    using Items = std::vector<const ShopItem*>;

    explicit StoreService(StandIn& server);

    // ---- Stock

    void add(ShopItem item);
    void addCategory(ShopList category);
    /// Offers the folder's ePub and TXT files for free, in a category of their own. Answers how many there are.
    int addBooksOfFolder(const QString& folder);
    void addMethod(const QString& name, Method method);

    /// Without the parts of series.
    Items items(const std::function<bool(const ShopItem&)>& wanted = {});
    /// An item or a part, which tests may change; null when there is none.
    ShopItem* item(const QString& id);
    void publishNewVersion(const QString& id) { ++item(id)->version; }

    // ---- Customers, by their account

    /// Empty when the request is nobody's who is logged in.
    QString accountOf(const Request& request);
    void markBought(const QString& account, const QString& id) { bought_[account].insert(id); }
    bool hasBought(const QString& account, const QString& id) const { return bought_[account].contains(id); }
    /// Newest first; a part counts as its series.
    Items downloadsOf(const QString& account);

    // ---- Pieces of replies

    QJsonObject libInfo(const ShopItem& item, const Request& request);
    /// {"children": […]} of the page that the parameters "start" and "len" ask for; no children past the end.
    QJsonObject listOf(const Items& items, const Request& request, const QJsonObject& params = {});
    /// A cover or a banner by its name; the scenes of the home feed are there too.
    static QString pictureUrl(const Request& request, const QString& name);

private:
    struct Package {
        QByteArray bytes;
        QString md5;
    };

    void load();
    void addCatalogueMethods();
    void addShelfMethods();
    Reply api(const Request& request);
    Reply recommendations(const Request& request);
    Reply download(const Request& request);
    QJsonObject listsReply(const Request& request, bool promoted);
    /// The series of a part; any other item itself.
    const ShopItem& wholeOf(const ShopItem& item);
    const Package& packageOf(const ShopItem& item, bool trial = false);

    StandIn& server_;
    bool loaded_ = false;
    std::list<ShopItem> items_;
    QList<ShopList> lists_;
    QMap<QString, Method> methods_;
    std::map<std::tuple<QString, int, bool>, Package> packages_;
    QMap<QString, QSet<QString>> bought_;
    QMap<QString, QStringList> downloads_;
    /// By device.
    QMap<QString, QStringList> favourites_;
};

} // namespace standin
