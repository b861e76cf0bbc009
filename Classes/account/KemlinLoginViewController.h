#pragma once

#include "auth/LoginError.h"
#include "kit/Routes.h"
#include "kit/screens/KemlinHideInputViewContoller.h"

class CompletionList;
class Label;
class Spinner;
class TextField;

/// Logs a person in, by password or through QQ or Sina Weibo; then leaves and starts the first sync.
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
    Button* addOutsideLogin(const QString& title, const QString& icon, OutsideLogin::Service service);
    void connectFields();
    void setState(State state);

    void actionLogin();
    /// In the service's app if it is there, and otherwise on a page.
    void actionLoginIn(OutsideLogin::Service service);
    void loginDoneWithData(const OutsideLogin& granted);
    void loginInWebViewWithTp(const QString& tp);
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
    Label* others_ = nullptr;
    Button* qq_ = nullptr;
    Button* sina_ = nullptr;
    Button* register_ = nullptr;
    CompletionList* completions_ = nullptr;
    Lifetime attempt_;
};
