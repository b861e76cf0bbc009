#pragma once

#include "core/Multipart.h"
#include "share/KLShareConfigurator.h"

struct OAuthToken {
    QString key;
    QString secret;
};

/// A request under OAuth 1.0 with HMAC-SHA1, signed in its Authorization header.
class SignedRequest {
public:
    enum class Method { Get, Post };

    SignedRequest(const ShareService& consumer, const QString& path, OAuthToken token, Method method);
    virtual ~SignedRequest() = default;

    /// The query of a GET, or the form of a POST.
    Percent::Fields parameters;
    /// Further "oauth_…" values.
    Percent::Fields extraOAuthParameters;
    QString realm;
    /// Takes the form's place in a POST, and is not signed.
    std::optional<Multipart::Body> body;

    /// The same at every call.
    virtual Http::Request prepare() const;

protected:
    Percent::Fields oauthParameters() const;
    QString signatureOf(const Percent::Fields& signedFields) const;
    /// With the method and the body, but neither a query nor a signature.
    Http::Request unsignedRequest() const;

    QString nonce;

private:
    ShareService consumer_;
    QUrl url_;
    OAuthToken token_;
    Method method_;
    QString timestamp_;
};
