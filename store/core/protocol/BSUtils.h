#pragma once

#include "core/Percent.h"
#include "storecore/protocol/BSRequestMethod.h"

#include <QUrl>

#include <typeinfo>

/// The store's addresses, in the scheme of the configured server; all are empty while there is none.
///
/// Values are given as they are and escaped here, once. Usable on any thread.
namespace BSUtils {

/// The debug switch sends requests to the test host; the search stays with the regular one.
enum class Host { Switched, Regular };

/// With its scheme, and without a closing slash.
QString baseServerURL(Host host = Host::Switched);
QString basePayServerURL();

/// "%1" stands for the escaped list of methods, and "%2" for the common parameters. Nothing calls it yet.
QString baseURLStringFormat(Host host = Host::Switched);
QUrl apiRequestURLwithMethod(const BSRequestMethod& method, Host host = Host::Switched);
QUrl apiRequestURLwithMethods(const QList<BSRequestMethod>& methods, Host host = Host::Switched);

/// "/act?m=<page>", the fields and the common parameters.
QUrl actRequestUrl(const QString& page, const Percent::Fields& fields = {}, Host host = Host::Switched);
QUrl commentRequestUrlWithParams(const Percent::Fields& fields);
QUrl podcastRequestUrlWithParams(const Percent::Fields& fields);
QUrl URLofRecommentApps();

QUrl bsUpdateNumberURL();
/// The id of a trial copy asks for the trial package.
QUrl buildDownloadLibURLwithLibID(const QString& libId, int version);

/// For diagnostics: `dumpClassName(typeid(object))`.
QString dumpClassName(const std::type_info& type);

} // namespace BSUtils
