#pragma once

#include "core/Lifetime.h"

#include <QNetworkCookie>
#include <QUrl>

#include <vector>

/// The one cookie store of requests and web pages, usable on any thread.
///
/// Cookies with an expiry date outlive the run, in a file that only its owner can read.
class CookieJar {
public:
    enum class Change { Added, Removed };
    using Observer = std::function<void(const QNetworkCookie&, Change)>;

    static CookieJar& shared();

    explicit CookieJar(QString path);
    ~CookieJar();

    QList<QNetworkCookie> all() const;
    /// Those that a request to `url` carries.
    QList<QNetworkCookie> cookiesFor(const QUrl& url) const;

    /// Adds a cookie that has its domain and path, replacing its namesake. An expired one only removes.
    void insert(const QNetworkCookie& cookie);
    /// Takes cookies as a reply from `url` sets them: those for somebody else's domain are refused.
    void setFromUrl(const QList<QNetworkCookie>& cookies, const QUrl& url);
    /// Removes the cookie of the same name, domain and path.
    void remove(const QNetworkCookie& cookie);
    void removeIf(const std::function<bool(const QNetworkCookie&)>& unwanted);

    /// Tells of every change, later and in order, on the main thread. A new value is one Added. Setting what is there
    /// already is no change, so that two stores can mirror each other without an echo.
    void observe(Owner owner, Observer observer);

private:
    class Store;

    void edit(const std::function<void()>& step);
    void tell(const QNetworkCookie& cookie, Change change);

    const QString path_;
    mutable std::mutex mutex_;
    std::unique_ptr<Store> store_;
    std::vector<std::pair<Owner, Observer>> observers_;
};
