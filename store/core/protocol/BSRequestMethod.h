#pragma once

#include <QJsonObject>

/// One remote method of the store's API, with its parameters.
struct BSRequestMethod {
    QString methodName;
    QJsonObject params;

    static BSRequestMethod createMethod(const QString& name) { return {name}; }
    BSRequestMethod& addParam(const QString& key, const QJsonValue& value);
    /// As it travels: ["name",{…}]
    QString description() const;
};

/// The methods that several screens share.
namespace BSRequestMethodFactory {

BSRequestMethod requestMethodOfLibrary(const QString& bookId);
BSRequestMethod requestMethodOfRecommBooksOfBook(const QString& bookId);

} // namespace BSRequestMethodFactory
