/*
 * Recognises the last page of a login by its address, which must share scheme and authority with
 * the first page, and reads the values from its query.
 */
#pragma once

#include "share/screens/OAuthView.h"

/// Tencent Weibo's page ends on an address of its own instead of the callback.
class TencentOAuthView : public OAuthView {
public:
    TencentOAuthView(Owner owner, const QString& title, QUrl page) : OAuthView(owner, title, std::move(page), {}) {}

    std::optional<Values> completionOf(const QUrl& url) const override
    {
        const QString address = url.toString(QUrl::FullyEncoded);
        const bool isOfService = url.scheme() == page.scheme() && url.authority() == page.authority();
        if (!isOfService || !address.contains("authorize") || !address.contains("checkType=verifycode"))
            return std::nullopt;
        Values values;
        for (const QString& piece : url.query(QUrl::FullyEncoded).split('&')) {
            // Pieces without exactly one equals sign are left out: "a=1&b&c=2=3" yields only a.
            if (const QStringList sides = piece.split('='); sides.size() == 2)
                values.insert(sides[0], sides[1]);
        }
        return values;
    }
};
