#pragma once

#include "core/Database.h"
#include "storecore/model/BSResponseObject.h"

/// The numbers are stored.
enum class DownloadStatus {
    None,
    Downloading,
    /// Failed or paused.
    Stopped,
    Done,
    UpdateAvailable,
};

/// An item of the store: an e-book, a lesson, a series or one of its parts, or a verified account.
///
/// It is a snapshot. The database holds the current state, so screens read it again after a change.
struct Book {
    static inline const QString kTrialSuffix = QStringLiteral("@test");
    static inline const QString kAccountDomain = QStringLiteral("公众号");
    static inline const QString kCardPrefix = QStringLiteral("card");
    /// The father of an item that is no part of a series.
    static inline const QString kNoFather = QStringLiteral("-1");

    static Book bookFromDatabaseResult(const Database::Row& row);
    static Book bookFromBSMsgLibInfo(const BSMsgLibInfo& info);
    static Book trialBookFromBook(const Book& book);
    /// Nothing calls it yet: all items come from the server.
    static Book createBook(const QString& author, const QString& fileName, const QString& displayName,
                           const QString& coverName, bool isFromResources);

    /// Ids come from replies, links and pages, and become file names. No record or file exists for any other id.
    static bool isUsableId(const QString& id);

    QString bookID;
    QString author;
    QString coverFileName;
    QString fileName;
    QString displayName;
    /// May be HTML.
    QString abstract;
    int version = 0;
    int count = 0;
    /// As the server states it: see `bytes()`.
    double size = 0;
    QString domain;
    QString md5;
    QString coverFileURL;
    QString sizeName;
    QString sizeContent;
    QString updateTime;
    QString createTime;
    QString press;
    QString fatherId = kNoFather;
    bool fromResources = false;
    DownloadStatus downloadStatus = DownloadStatus::None;
    double progress = 0;
    bool isDownloadBegin = false;
    bool isBought = false;
    QString price;

    // These are not stored: only a reply has them.
    QString recommendReason;
    /// The price before the discount; empty when there is none.
    QString orgPrice;
    QStringList previewImages;
    QJsonArray infos;
    double avgRate = 0;
    int rateCount = 0;

    void copyExterndInfoFrom(const Book& other);

    bool isSubBook() const { return fatherId != kNoFather; }
    bool isVerifiedAccount() const { return domain == kAccountDomain; }
    bool isCard() const { return price.startsWith(kCardPrefix); }
    double bookPrice() const;
    /// It has a price and has not been bought.
    bool needsPayment() const { return bookPrice() > 0 && !isBought; }
    /// A part has arrived, and the rest is not on its way.
    bool isPaused() const { return downloadStatus == DownloadStatus::Stopped && progress > 0; }
    /// Done, with or without an update waiting.
    bool isDownloaded() const;
    /// Servers state the size in bytes or in megabytes; no package is as small as the one, or as large as the other.
    qint64 bytes() const;
    QString description() const;
};

/// The summed progress of the downloads that belong to one item of the shelf.
struct BookProgressInfo {
    double totalProgress = 0;
    int count = 0;

    double average() const { return count > 0 ? totalProgress / count : 1; }
};
