#pragma once

#include "auth/LoginError.h"
#include "kit/screens/KemlinHideInputViewContoller.h"

class CompletionList;
class Label;
class Spinner;
class TextField;

/// Logs a person in, by password or in a web page; then leaves and starts the first sync.
class KemlinLoginViewController : public KemlinHideInputViewContoller {
public:
    KemlinLoginViewController();

    /// Says why logging in is worth it.
    void updateLoginTip(const QString& tip);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void touchesBegan(const Touch&) override { hideInput(); }
    void willRelease() override;

private:
    enum class State { Idle, Waiting, InBrowser, LoggedIn };

    TextField* addField(const QString& name);
    void connectFields();
    void setState(State state);

    void actionLogin();
    void actionLoginInWebView();
    void openLoginPage(const QUrl& page);
    void loginInWebViewDone();
    void actionRegister();

    void beginWaiting();
    void finish(std::optional<LoginError> error);

    QString tip_;
    State state_ = State::Idle;
    Label* tipLabel_ = nullptr;
    View* card_ = nullptr;
    TextField* userName_ = nullptr;
    TextField* password_ = nullptr;
    Label* problem_ = nullptr;
    Button* login_ = nullptr;
    Spinner* ring_ = nullptr;
    Button* webLogin_ = nullptr;
    Button* register_ = nullptr;
    CompletionList* completions_ = nullptr;
    Lifetime attempt_;
};
