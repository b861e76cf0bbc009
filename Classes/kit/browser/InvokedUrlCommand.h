#pragma once

#include <QHash>
#include <QStringList>

#include <optional>

/// What a page asks for with a link such as rarurudi://Class.method/argument/argument?option=value.
struct InvokedUrlCommand {
    QString className;
    QString methodName;
    QStringList arguments;
    QHash<QString, QString> options;

    static bool isCommandLink(const QString& link);
    /// From the link as it is written, escapes and all. Nothing when it names no method or cannot be decoded.
    static std::optional<InvokedUrlCommand> newFromUrl(const QString& link);
};
