#pragma once

#include "core/Lifetime.h"

#include <QHash>
#include <QUrl>
#include <QWebEngineUrlSchemeHandler>

/// Serves the app's own pages. Each folder is a host, whose files only its own pages can ask for.
class WebFiles : public QWebEngineUrlSchemeHandler {
public:
    static inline const QByteArray kScheme = "page";

    struct Site {
        /// May be empty.
        QString folder;
        /// Its pages load nothing from anywhere else.
        bool isSealed = false;
        int lane = 0;
        /// The one thing that a seal may let through.
        bool showsWebPictures = false;
    };

    QUrl addressOfFile(const Site& site, const QString& file);
    /// Makes a text a page in `base`, a folder of the site, while `owner` lives.
    QUrl addressOfText(Owner owner, const QString& html, const Site& site, const QString& base);

    void requestStarted(QWebEngineUrlRequestJob* job) override;

private:
    QHash<QString, Site> sites_;
    QHash<QUrl, QByteArray> texts_;
    int lastText_ = 0;
};
