#pragma once

#include <QDateTime>

/// Which page the animation ad is, and when it may play.
struct AdWebViewShowStrategy {
    QString htmlUrl;
    /// Invalid when the plan named none.
    QDateTime startDate;
    QDateTime endDate;

    /// The plan that an answer of the home feed carries among its pinned entries, if it does.
    static std::optional<AdWebViewShowStrategy> paraseToStrategyWithJson(const QByteArray& feedAnswer);
    /// Empty when it is that of another server.
    static AdWebViewShowStrategy loadStrategyFromLocal();
    void saveStrategy() const;

    bool isPlayDate() const;
    bool operator==(const AdWebViewShowStrategy&) const = default;
};
