#pragma once

#include <QJsonArray>
#include <QJsonObject>

/// An object of a store reply. It keeps every key, and one that is missing reads as empty, 0 or false.
class BSResponseObject {
public:
    const QJsonObject& propertys() const { return propertys_; }
    QJsonValue propertyForName(const QString& name) const { return propertys_.value(name); }

    /// Numbers may come as texts, and texts as numbers.
    QString text(const QString& name) const;
    double number(const QString& name) const;
    qint64 integer(const QString& name) const;
    bool flag(const QString& name) const;
    /// Stricter than `flag`: a text is never true. Nothing calls it yet.
    bool BOOLPropertyForName(const QString& name) const;

    /// "[name = value]" for each key that the class documents.
    QString description() const;

protected:
    /// `names` are the documented keys, required ones first, parted by blanks.
    BSResponseObject(const QJsonValue& json, const char* names) : propertys_(json.toObject()), names_(names) {}

private:
    QJsonObject propertys_;
    const char* names_;
};

struct BSMsgApiStatus : BSResponseObject {
    explicit BSMsgApiStatus(const QJsonValue& json = {});
    bool apiExecutedSuccesfully() const { return integer("code") == 0; }
};

/// What describes an item.
struct BSMsgLibMeta : BSResponseObject {
    explicit BSMsgLibMeta(const QJsonValue& json = {});
    QString coverHref() const;
    /// May be HTML.
    QString abstract() const;
    /// The amount, after "card" for a card item.
    QString price() const;
    bool isVerifiedAccount() const;
};

/// An item's package and rating.
struct BSMsgLibStatistic : BSResponseObject {
    explicit BSMsgLibStatistic(const QJsonValue& json = {});
};

/// An item, as every list and every detail reply has it.
struct BSMsgLibInfo : BSResponseObject {
    explicit BSMsgLibInfo(const QJsonValue& json = {});
    QString id() const { return text("id"); }
    BSMsgLibMeta meta() const { return BSMsgLibMeta(propertyForName("meta")); }
    BSMsgLibStatistic statistic() const { return BSMsgLibStatistic(propertyForName("statistic")); }
    /// The parts of a series; none for any other item.
    QList<BSMsgLibInfo> serial() const;
};

struct BSMsgEntry : BSResponseObject {
    explicit BSMsgEntry(const QJsonValue& json = {});
    BSMsgLibInfo libInfo() const { return BSMsgLibInfo(propertyForName("lib_info")); }
};

/// A category, or any other list of entries.
struct BSMsgDomain : BSResponseObject {
    explicit BSMsgDomain(const QJsonValue& json = {});
    /// False past the end of the list.
    bool hasChildren() const { return propertyForName("children").isArray(); }
    void enumWithBlock(const std::function<void(const BSMsgEntry&)>& visit) const;
    /// The items of the first `most` entries, less those without a usable id.
    QList<BSMsgLibInfo> items(qsizetype most) const;
};
