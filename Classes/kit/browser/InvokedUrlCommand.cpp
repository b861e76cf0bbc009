#include "kit/browser/InvokedUrlCommand.h"

#include "core/Percent.h"

bool InvokedUrlCommand::isCommandLink(const QString& link)
{
    return link.startsWith("rarurudi:");
}

std::optional<InvokedUrlCommand> InvokedUrlCommand::newFromUrl(const QString& link)
{
    const QString address = link.section("://", 1).section('?', 0, 0);
    const QString query = link.section('?', 1);
    const QStringList names = address.section('/', 0, 0).split('.');
    if (!isCommandLink(link) || names.size() != 2)
        return std::nullopt;

    InvokedUrlCommand command{.className = names[0], .methodName = names[1]};
    QString path = address.section('/', 1);
    if (query.isEmpty() && path.endsWith('/'))
        path.chop(1);
    for (const QString& escaped : path.split('/')) {
        const auto argument = Percent::decode(escaped);
        if (!argument)
            return std::nullopt;
        command.arguments.append(*argument);
    }
    for (const QString& pair : query.split('&', Qt::SkipEmptyParts)) {
        const auto name = Percent::decode(pair.section('=', 0, 0));
        const auto value = Percent::decode(pair.section('=', 1, 1));
        if (!name || !value)
            return std::nullopt;
        command.options.insert(*name, *value);
    }
    return command;
}
