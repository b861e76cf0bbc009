#pragma once

#include "core/Lifetime.h"

#include <QHash>
#include <QUrl>
#include <QWebEngineUrlSchemeHandler>

/// Serves the app's own pages. Each folder is a host, whose files only its own pages can ask for.
class WebFiles : public QWebEngineUrlSchemeHandler {
public:
    static inline const QByteArray kScheme = "page";

    QUrl addressOfFile(const QString& folder, const QString& file);
    /// Makes a text a page of `folder`, which may be empty, while `owner` lives.
    QUrl addressOfText(Owner owner, const QString& html, const QString& folder);

    void requestStarted(QWebEngineUrlRequestJob* job) override;

private:
    QHash<QString, QString> folders_;
    QHash<QUrl, QByteArray> texts_;
    int lastText_ = 0;
};
