#pragma once

#include "share/base/Sharer.h"
#include "share/clients/OAuth2Client.h"

/// A sharer whose login is kept by a client that derives from OAuth2Client.
template <class Client>
class OAuth2Sharer : public Sharer {
public:
    bool isAvailable() const override { return client.service().isComplete(); }
    void logout() const override { client.logOut(); }

protected:
    bool isAuthorized() const override { return client.isAuthValid(); }

    void loginDidEnd(const OAuth2Client::Login& login)
    {
        if (!login.session)
            return login.failure ? sendDidFail(*login.failure) : authDidCancel();
        client.storeAuthData(*login.session);
        authDidFinish();
    }

    const Client client;
};
