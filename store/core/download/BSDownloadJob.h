#pragma once

#include "core/Lifetime.h"

#include <QUrl>
#include <QVariantMap>

struct Book;

/// One file for BSDownloader to fetch. A download that is started again is always a new job. Main thread.
class BSDownloadJob {
public:
    enum class State {
        Waiting,
        Running,
        /// The file has arrived, and is being checked and installed: it is too late to pause.
        Done,
        /// Or paused.
        Failed,
    };

    BSDownloadJob(QString name, QUrl url, QString storePath);
    virtual ~BSDownloadJob() = default;

    /// Null for what `encode` did not write.
    static std::shared_ptr<BSDownloadJob> decode(const QVariantMap& archive);
    virtual QVariantMap encode() const;

    /// The file's name in the folder `storePath`.
    const QString name;
    const QUrl url;
    const QString storePath;
    /// As the store lists it. The file is compared with it when it is a plain MD5.
    QString fileMD5;
    /// In bytes, for a reply that does not say; 0 when unknown.
    qint64 contentLength = 0;
    /// Is told every progress of a plain job. An item's job announces its own.
    std::function<void(double)> progressBar;

    State state() const { return state_; }
    bool isDone() const { return state_ == State::Done; }
    bool isFailed() const { return state_ == State::Failed; }
    /// Of the whole file, from 0 to 1.
    double progress() const { return progress_; }
    virtual void setProgress(double progress);

    /// Stops the transfer and tells nobody. What has arrived is kept for the next job of this file.
    void cancelWithoutNotify();

    QString filePath() const { return storePath + '/' + name; }
    /// Throws away what has arrived.
    void discardPartial() const;

protected:
    double progress_ = 0;

private:
    friend class BSDownloader;

    // These three block.
    /// True when the whole file is there already: an earlier run ended while it was being installed.
    bool prepareFile() const;
    void noteArrival() const;
    bool isFileSound() const;

    QByteArray stamp() const;
    QString stampPath() const { return filePath() + ".source"; }

    State state_ = State::Waiting;
    Lifetime request_;
};

/// The job of one item of the store, whose record follows it.
class BSDownloadLibJob : public BSDownloadJob {
public:
    /// With the item's address, checksum and size.
    static std::shared_ptr<BSDownloadLibJob> jobForBook(const Book& book);
    BSDownloadLibJob(const QString& libID, QUrl url);

    QVariantMap encode() const override;
    /// Announced in steps of a tenth and at the end, and stored in steps of a fifth, however often it is reported.
    void setProgress(double progress) override;

    /// Whether progress is announced: set by a screen that shows it, while it does.
    static inline bool needNotifyProgress = false;

    const QString libID;
    /// Of the package that is fetched; 0 when unknown. A newer one may be heard of while this one is on its way.
    int version = 0;

private:
    double lastProgress_ = 0;
    double lastDBProgress_ = 0;
};
