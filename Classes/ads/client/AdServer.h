#pragma once

#include <QUrl>

/// The ad server's addresses, built anew each time; empty while there is no such server.
namespace AdServer {

bool isConfigured();
/// The server that ads come from now. Its name is kept with what it gave: ads belong to it, and so do their
/// impressions.
QString address();
/// The lists, but never the logs, then come from the test host.
bool testMode();

QUrl bootAdUrl();
QUrl bannerAdUrl();
QUrl logAdUrl();

} // namespace AdServer
