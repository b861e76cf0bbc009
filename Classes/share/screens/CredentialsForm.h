#pragma once

#include "share/screens/ShareScreen.h"

class Label;
class Switch;
class TextField;

/// Name and password for a service that takes them from the app instead of on a page of its own.
class CredentialsForm : public ShareScreen {
public:
    struct Values {
        QString username;
        QString password;
        bool followMe = false;
    };

    /// With a `followTitle` there is a switch of that name, on at first.
    CredentialsForm(Owner owner, const QString& title, QString caption, QString followTitle);

    /// The form waits until it is closed or shown a failure.
    std::function<void(const Values&)> onSubmit;

    void showFailure(const QString& words);

protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;

private:
    View* addRow();
    TextField* addField(const QString& name);
    void submit();

    const QString caption_;
    const QString followTitle_;
    View* card_ = nullptr;
    TextField* username_ = nullptr;
    TextField* password_ = nullptr;
    Switch* follow_ = nullptr;
    Label* note_ = nullptr;
    Button* submit_ = nullptr;
};
