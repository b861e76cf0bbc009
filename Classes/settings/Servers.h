#pragma once

#include <QUrl>

enum class Server { Dictionary, Translation, Login, Store, StoreTest, MobileSite, Ads, AdsTest, Reading };

/// The servers' addresses. With none set the app works offline. Usable on any thread.
///
/// For a server, the first of these that is there holds:
///   1. the environment's KEMLIN_SERVER_DICTIONARY, …_TRANSLATION, …_LOGIN, …_STORE, …_STORE_TEST, …_MOBILE,
///      …_ADS, …_ADS_TEST or …_READING
///   2. the environment's KEMLIN_SERVER
///   3. its own setting
///   4. the dictionary server's setting
/// An address without a scheme means https. KEMLIN_TRUSTED_CA names a PEM file of further certificates to trust.
namespace Servers {

/// Posted when an address has been stored or removed.
inline const QString kChanged = QStringLiteral("kServersChanged");

/// Hands the configuration to the network layer. Once, at launch.
void load();

/// Such as "https://dict.example.org", without a closing slash; empty when there is none. The login server's is always
/// https, whatever was set.
QString address(Server server);
/// Stores the address, or removes it when empty. False, changing nothing, when it is no address of a web server.
bool setAddress(Server server, const QString& address);

inline bool isConfigured(Server server = Server::Dictionary)
{
    return !address(server).isEmpty();
}

/// `pathAndQuery` begins with "/" and is escaped already. Empty when the server is not set, which Http answers with
/// Error::NoServer.
QUrl url(Server server, const QString& pathAndQuery);

/// The scheme, host and port of every server that is set, each once.
QStringList origins();

/// Whether the scheme, host and port are those of this server, or of any of them.
bool isOn(Server server, const QUrl& url);
bool isOwn(const QUrl& url);

} // namespace Servers
