#include "core/CookieJar.h"

#include "core/Files.h"
#include "core/Paths.h"
#include "core/SerialQueue.h"

#include <QDateTime>
#include <QNetworkCookieJar>

namespace {

QByteArray lastingForm(const QList<QNetworkCookie>& cookies)
{
    QByteArray lines;
    for (const auto& cookie : cookies) {
        if (!cookie.isSessionCookie())
            lines += cookie.toRawForm() + '\n';
    }
    return lines;
}

} // namespace

/// Qt's rules for domains, paths and expiry.
class CookieJar::Store : public QNetworkCookieJar {
public:
    using QNetworkCookieJar::allCookies;

    SerialQueue writer{"cookies"};
};

CookieJar& CookieJar::shared()
{
    static auto* const shared = new CookieJar(Paths::library("cookies.txt"));
    return *shared;
}

CookieJar::CookieJar(QString path) : path_(std::move(path)), store_(std::make_unique<Store>())
{
    store_->moveToThread(nullptr);
    for (const QByteArray& line : Files::read(path_).value_or(QByteArray()).split('\n')) {
        for (const auto& cookie : QNetworkCookie::parseCookies(line))
            store_->insertCookie(cookie);
    }
}

CookieJar::~CookieJar() = default;

QList<QNetworkCookie> CookieJar::all() const
{
    const std::lock_guard lock(mutex_);
    auto cookies = store_->allCookies();
    cookies.removeIf([now = QDateTime::currentDateTimeUtc()](const QNetworkCookie& cookie) {
        return !cookie.isSessionCookie() && cookie.expirationDate() < now;
    });
    return cookies;
}

QList<QNetworkCookie> CookieJar::cookiesFor(const QUrl& url) const
{
    const std::lock_guard lock(mutex_);
    return store_->cookiesForUrl(url);
}

void CookieJar::insert(const QNetworkCookie& cookie)
{
    edit([&] { store_->insertCookie(cookie); });
}

void CookieJar::setFromUrl(const QList<QNetworkCookie>& cookies, const QUrl& url)
{
    edit([&] { store_->setCookiesFromUrl(cookies, url); });
}

void CookieJar::remove(const QNetworkCookie& cookie)
{
    edit([&] { store_->deleteCookie(cookie); });
}

void CookieJar::removeIf(const std::function<bool(const QNetworkCookie&)>& unwanted)
{
    edit([&] {
        for (const auto& cookie : store_->allCookies()) {
            if (unwanted(cookie))
                store_->deleteCookie(cookie);
        }
    });
}

void CookieJar::observe(Owner owner, Observer observer)
{
    const std::lock_guard lock(mutex_);
    std::erase_if(observers_, [](const auto& entry) { return !entry.first.alive(); });
    observers_.emplace_back(owner, std::move(observer));
}

void CookieJar::edit(const std::function<void()>& step)
{
    const std::lock_guard lock(mutex_);
    const auto before = store_->allCookies();
    step();
    const auto after = store_->allCookies();

    for (const auto& cookie : before) {
        if (std::ranges::none_of(after, [&](const auto& kept) { return kept.hasSameIdentifier(cookie); }))
            tell(cookie, Change::Removed);
    }
    for (const auto& cookie : after) {
        if (!before.contains(cookie))
            tell(cookie, Change::Added);
    }
    if (const QByteArray lasting = lastingForm(after); lasting != lastingForm(before))
        store_->writer.post([path = path_, lasting] { Files::write(path, lasting, Files::Access::OwnerOnly); });
}

void CookieJar::tell(const QNetworkCookie& cookie, Change change)
{
    for (const auto& [owner, observer] : observers_)
        MainQueue::post(owner, std::bind(observer, cookie, change));
}
