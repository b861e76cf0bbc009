/*
 * Builds the store's URLs. A base is chosen by the requested host and the debug switch, and
 * below() then appends the path, or leaves everything empty when there is no base. Requests to the
 * API and to pages also get the common parameters; the addresses for downloads and for the update
 * number do not.
 */
#include "storecore/protocol/BSUtils.h"

#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "storecore/model/Book.h"
#include "storecore/protocol/BSDeviceInfo.h"

#include <cxxabi.h>

namespace BSUtils {
namespace {

constexpr char kApi[] = "/api?t=json&m=";

/// An e-mail address that the server is given with each download.
const Setting<QString> contact{"default_key_store_contact"};

// Without this test an empty base and "/act" would give a relative URL that no longer looks empty
// to the caller.
QString below(const QString& base, const QString& path)
{
    return base.isEmpty() ? QString() : base + path;
}

/// Empty unless the debug switch is on and a test host has been set: without one, the store stays open.
QString testHost()
{
    if (!DictSettings::sharedInstance().debugMode())
        return {};
    const QString address = Servers::address(Server::StoreTest);
    // A test address equal to the dictionary server's counts as none, which sends the callers back
    // to the regular store.
    return address == Servers::address(Server::Dictionary) ? QString() : address;
}

QUrl withCommonParameters(Host host, const QString& pathAndQuery)
{
    return below(baseServerURL(host), pathAndQuery + StatManager::sharedInstance().commonParam());
}

} // namespace

QString baseServerURL(Host host)
{
    // Regular skips the test host altogether. The "/carvile" path belongs to the regular store
    // only; a test address is used as it stands.
    const QString test = host == Host::Switched ? testHost() : QString();
    return test.isEmpty() ? below(Servers::address(Server::Store), "/carvile") : test;
}

QString basePayServerURL()
{
    const QString test = testHost();
    return test.isEmpty() ? below(Servers::address(Server::Store), "/chongzhi") : test + "/coin";
}

QString baseURLStringFormat(Host host)
{
    return below(baseServerURL(host), QString(kApi) + "%1%2");
}

QUrl apiRequestURLwithMethod(const BSRequestMethod& method, Host host)
{
    return apiRequestURLwithMethods({method}, host);
}

QUrl apiRequestURLwithMethods(const QList<BSRequestMethod>& methods, Host host)
{
    QStringList texts;
    for (const BSRequestMethod& method : methods)
        texts.append(method.description());
    // The list is escaped as a single value, brackets included, since it is all one parameter: two
    // methods make [["a",{…}], ["b",{…}]] before the escaping.
    return withCommonParameters(host, kApi + Percent::encode('[' + texts.join(", ") + ']'));
}

QUrl actRequestUrl(const QString& page, const Percent::Fields& fields, Host host)
{
    return withCommonParameters(host, "/act?" + Percent::query(Percent::Fields{{"m", page}} + fields));
}

QUrl commentRequestUrlWithParams(const Percent::Fields& fields)
{
    return actRequestUrl("comment", fields);
}

QUrl podcastRequestUrlWithParams(const Percent::Fields& fields)
{
    return actRequestUrl("podcast", fields);
}

QUrl URLofRecommentApps()
{
    return actRequestUrl("home");
}

QUrl bsUpdateNumberURL()
{
    return below(baseServerURL(), "/updateNum");
}

QUrl buildDownloadLibURLwithLibID(const QString& libId, int version)
{
    // For "12@test" the book is sent as "12" and the mode "try" asks for the trial package. An id
    // without the suffix passes unchanged and gets no mode.
    Percent::Fields fields{{"book", libId.section(Book::kTrialSuffix, 0, 0)}};
    if (libId.contains(Book::kTrialSuffix))
        fields.emplace_back("mode", "try");
    fields +=
        {{"contact", contact()}, {"device", BSDeviceInfo::sharedInstance().deviceID}, {"sv", QString::number(version)}};
    return below(baseServerURL(), "/downloadlib?" + Percent::query(fields));
}

QString dumpClassName(const std::type_info& type)
{
    // __cxa_demangle() allocates its result with malloc, so it must be released with free. It
    // returns null on failure, and the raw type name is used then.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

} // namespace BSUtils
