#pragma once

#include "share/base/Sharer.h"
#include "share/base/SignedRequest.h"
#include "share/base/StoredLogin.h"
#include "share/screens/OAuthView.h"

/// A sharer for a web service that authorises by OAuth 1.0: request token, the service's page, access token.
class OAuthSharer : public Sharer {
public:
    bool isAvailable() const override { return service.isComplete(); }
    void logout() const override { login().clear(); }

protected:
    struct Endpoints {
        QString requestToken;
        QString authorize;
        QString accessToken;
    };

    OAuthSharer(const QString& configurationPrefix, Endpoints endpoints);

    bool isAuthorized() const override;
    void promptAuthorization() override;

    virtual std::unique_ptr<SignedRequest> requestTokenRequest() const;
    virtual std::shared_ptr<OAuthView> authorizeView(const QString& requestKey);
    /// `answer` is what the service's page has ended with; empty when a token is being refreshed.
    virtual std::unique_ptr<SignedRequest> accessTokenRequest(const OAuthToken& token,
                                                              const OAuthView::Values& answer) const;
    /// The service's page for a request token, with the callback address if there is one.
    QString authorizeAddress(const QString& requestKey) const;
    /// False, changing nothing, when the answer holds no token.
    bool storeAccessToken(const Http::Response& response) const;

    OAuthToken accessToken() const;
    /// A POST in the name of the person.
    SignedRequest post(const QString& path) const;
    /// The service says no: the tokens are taken to be spent.
    void handleUnsuccessfulTicket(const Http::Response& response);
    /// The last step of a share.
    void sendAndReport(const Http::Request& request);
    /// Uploads the item's picture, and gives `next` the member of the answer that names its address, which may be
    /// missing.
    void uploadPicture(std::function<Http::Request(const QByteArray& jpeg)> request, const QString& addressMember,
                       const QString& refusal, std::function<void(const QString& address)> next);

    const ShareService service;
    const Endpoints endpoints;

private:
    StoredLogin login() const { return {userInfoKey(), service.host}; }
    void tokenRequest();
    void tokenAuthorize(const OAuthToken& requestToken);
    void tokenAccess(const OAuthToken& requestToken, const OAuthView::Values& answer);
    void refreshToken();
};
