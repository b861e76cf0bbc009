#pragma once

#include <QColor>
#include <QJsonObject>
#include <QUrl>

#include <optional>

class ViewController;

/// The app's registration with an outside web service.
struct ShareService {
    /// An https address without a closing slash.
    QString host;
    QString key;
    QString secret;
    QString callback;

    bool isComplete() const { return !host.isEmpty() && !key.isEmpty() && !secret.isEmpty(); }
    QUrl url(const QString& path) const { return host.isEmpty() ? QUrl() : QUrl(host + path); }
};

/// The keys and hosts of the outside services. They stand in one JSON object, in the file that KEMLIN_SHARE_CONFIG
/// names or else in Library/Preferences/share.json; docs/sharing.md lists the keys.
class KLShareConfigurator {
public:
    /// Reads the file at the first use.
    static const KLShareConfigurator& shared();
    static void reload();
    static QString path();

    bool isEmpty() const { return values_.isEmpty(); }
    QString text(const QString& key) const;
    bool flag(const QString& key) const;
    /// Always https, whatever the file says; empty when it names no web server.
    QString host(const QString& key) const;
    /// The keys that begin with `prefix` and end in Host, ConsumerKey, ConsumerSecret and CallbackUrl.
    ShareService service(const QString& prefix) const;

    /// The colour of the bar of a sharer's screen. None has one of its own.
    static std::optional<QColor> barTintForView(const ViewController&) { return std::nullopt; }
    /// For texts and pictures alike.
    static QStringList defaultFavoriteSharers();

private:
    KLShareConfigurator();
    static KLShareConfigurator& instance();

    QJsonObject values_;
};
