#pragma once

#include "standin/StandIn.h"

#include <QJsonArray>

namespace standin {

class StoreService;

/// A customer's coins and downloads, and the pay pages under /chongzhi/, which lead back into the app by its links.
///
/// A page shows its form, and takes it as a POST to the same address. Everybody starts with twenty coins.
class CoinService {
public:
    explicit CoinService(StandIn& server);

private:
    Reply payPage(const Request& request, const QString& account);
    Reply rechargePage(const Request& request, const QString& account);

    /// Newest first. Amounts are hundredths of a coin.
    QJsonArray& historyOf(const QString& account);
    qint64 balanceOf(const QString& account);
    void book(const QString& account, qint64 amount);

    StoreService& store_;
    QMap<QString, QJsonArray> histories_;
    int lastOrder_ = 41;
};

} // namespace standin
