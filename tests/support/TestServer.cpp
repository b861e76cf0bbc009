#include "testsupport/TestServer.h"

#include "settings/Servers.h"

TestServer::TestServer()
{
    // The base class is already constructed, so its certificate and addresses can be asked for.
    Http::trustAlso(certificate());
    Servers::setAddress(Server::Dictionary, address());
    Servers::setAddress(Server::Login, secureAddress());
}

TestServer::~TestServer()
{
    Servers::setAddress(Server::Dictionary, {});
    Servers::setAddress(Server::Login, {});
}

bool TestServer::waitForRequests(const QString& path, qsizetype count) const
{
    return waitUntil([&] { return requests(path).size() >= count; });
}
