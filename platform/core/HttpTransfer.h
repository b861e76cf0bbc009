#pragma once

#include "core/HttpCookies.h"

#include <QElapsedTimer>
#include <QFile>
#include <QNetworkReply>
#include <QTimer>

/// The connections that stay open for later requests. Lives on the network thread.
class HttpConnections : public QObject {
public:
    std::shared_ptr<QNetworkAccessManager> open();
    /// Later requests get new ones, while those under way keep theirs.
    void abandon() { manager_.reset(); }

private:
    std::shared_ptr<QNetworkAccessManager> manager_;
};

/// One request of Http under way. Lives on the network thread, as a child of the connections, and deletes itself.
class HttpTransfer : public QObject {
public:
    struct Job {
        Owner owner;
        Http::Request request;
        /// Called exactly once, on the network thread.
        Http::Done done;
        /// Where a download goes; empty for an answer in memory.
        QString path;
        Http::Progress progress;
    };

    HttpTransfer(HttpConnections& connections, Job job);
    ~HttpTransfer() override;

    void start(const QList<QSslCertificate>& alsoTrusted);

    static QString partialPath(const QString& path) { return path + ".part"; }
    /// Holds the server's mark for the version of the file that the partial one is a piece of.
    static QString versionPath(const QString& path) { return path + ".part-version"; }

private:
    void send();
    /// Whether it may go out again by itself.
    bool isRepeatable() const;
    QNetworkReply* ask(const QNetworkRequest& request);
    QNetworkReply* sendOnce(QNetworkRequest request);
    /// True when it is enough to count as no silence.
    bool noteTraffic(qint64 bytes);
    void receive();
    bool beginFile();
    void reportProgress();
    void replyFinished();
    bool isRedirect() const;
    void followRedirect();
    bool isCutShort() const;
    void giveUp();
    void finish(Http::Error error);
    void dropReply();
    int status() const;

    HttpConnections& connections_;
    const std::shared_ptr<QNetworkAccessManager> manager_;
    Job job_;
    QNetworkRequest request_;
    QNetworkReply* reply_ = nullptr;
    HttpCookies cookies_;
    int redirects_ = 0;
    /// Also when only a redirect was answered: a server may have acted before it sent one.
    bool hasGoneOut_ = false;
    QTimer silence_;
    /// Since `silence_` was started.
    qint64 traffic_ = 0;
    /// Runs until the answer turns out to be a file, and begins anew while a body gets on.
    QTimer deadline_;
    QByteArray body_;
    QFile file_;
    qint64 resumedAt_ = 0;
    qint64 total_ = 0;
    QElapsedTimer sinceProgress_;
    bool certificateRefused_ = false;
    std::optional<Owner::Hook> hook_;
};
