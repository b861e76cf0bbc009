#pragma once

#include "share/base/SignedRequest.h"

/// Tencent Weibo takes no Authorization header: every parameter and the signature stand in the query.
class TencentSignedRequest : public SignedRequest {
public:
    TencentSignedRequest(const ShareService& consumer, const QString& path, OAuthToken token, Method method);

    QString normalizeRequestParameters() const;
    Http::Request prepare() const override;
};
