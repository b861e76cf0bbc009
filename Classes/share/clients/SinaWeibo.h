#pragma once

#include "share/clients/OAuth2Client.h"

/// The client of Sina Weibo.
class SinaWeibo : public OAuth2Client {
public:
    SinaWeibo();

    /// What the scheme of the Sina app's answers begins with; empty without a key.
    QString returnScheme() const;

    /// False when the app is not there; then no answer comes.
    bool logInThroughApp(Owner owner, LoginDone done) const;
    /// Through the app if there is one, and otherwise on the service's page. True when the app has been asked.
    bool logIn(Owner owner, LoginDone done) const;

    /// A POST in the name of the person; `picture`, a JPEG, goes along as "pic" unless it is empty.
    void request(Owner owner, const QString& path, const Percent::Fields& parameters, const QByteArray& picture,
                 Http::Done done) const;
};
