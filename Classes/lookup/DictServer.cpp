#include "lookup/DictServer.h"

#include "settings/Servers.h"

QUrl DictServer::url(const QString& pathAndQuery)
{
    return Servers::url(Server::Dictionary, pathAndQuery);
}
