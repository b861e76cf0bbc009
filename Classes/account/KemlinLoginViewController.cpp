/*
 * Builds the login form and takes a person through one of three ways in: name and password, a
 * token granted by another app, or a web page in the built-in browser. All of them meet in
 * finish(), which either reopens the form with a problem or removes the screen and runs the first
 * sync. state_ decides what is allowed: a login starts only from Idle, and the form is locked in
 * the other states. Requests are owned by attempt_, which ends with the screen, so late answers do
 * not reach it.
 */
#include "account/KemlinLoginViewController.h"

#include "account/CompletionList.h"
#include "account/EmailFilter.h"
#include "account/FirstSync.h"
#include "auth/AuthServer.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "kit/browser/Links.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"
#include "ui/controls/TextField.h"
#include "ui/screens/Toast.h"

using namespace std::chrono_literals;

namespace {

constexpr double kFieldHeight = 50;
constexpr double kTextEdge = Metric::cardMargin + Metric::margin;

} // namespace

KemlinLoginViewController::KemlinLoginViewController()
{
    setTitle("登录");
    setHidesTabBar(true);
}

// May be called before the view exists: the text is kept, and viewDidLoad builds the label from
// it. Later calls need a new layout, because the tip's height pushes everything below it.
void KemlinLoginViewController::updateLoginTip(const QString& tip)
{
    tip_ = tip;
    if (isViewLoaded()) {
        tipLabel_->setText(tip);
        view()->setNeedsLayout();
    }
}

void KemlinLoginViewController::viewDidLoad()
{
    KemlinHideInputViewContoller::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    clearEditButton()->setHidden(true);

    tipLabel_ = view()->add<Label>(tip_, Type::caption, Color::title);
    tipLabel_->setNumberOfLines(0);
    card_ = view()->add();
    card_->setBackdrop({.fill = Color::card, .radius = Metric::cardRadius});
    userName_ = addField("用户名");
    password_ = addField("密码");
    password_->setSecure(true);
    password_->addHairline(Qt::TopEdge, Color::separator, Metric::margin);
    problem_ = view()->add<Label>(QString(), Type::caption, Color::danger);

    login_ = view()->add<Button>("登录", Button::Kind::Primary, [this] { actionLogin(); });
    ring_ = login_->add<Spinner>(Color::accent, Color::white);
    register_ = view()->add<Button>("注册账号", Button::Kind::Plain, [this] { actionRegister(); });
    register_->setStyle(Type::value);
    register_->setTitleColor(Color::accent);
    others_ = view()->add<Label>("其他方式登录", Type::caption, Color::title);
    qq_ = addOutsideLogin("QQ", "share_menu_icon_qq", OutsideLogin::Service::QQ);
    sina_ = addOutsideLogin("新浪微博", "share_menu_icon_sina", OutsideLogin::Service::Sina);

    // Comes after the views it overlaps: once laid out, it covers the password field and what lies
    // beneath.
    completions_ = view()->add<CompletionList>();
    connectFields();
}

TextField* KemlinLoginViewController::addField(const QString& name)
{
    auto* field = card_->add<TextField>();
    field->setPlaceholder(name);
    field->setAccessibleName(name);
    field->setInsets({Metric::margin, 0, Metric::cardMargin, 0});
    field->setShowsClearButton(true);
    field->setAccessoryView(keyboardFunction());
    return field;
}

Button* KemlinLoginViewController::addOutsideLogin(const QString& title, const QString& icon,
                                                   OutsideLogin::Service service)
{
    auto* button = view()->add<Button>(title, Button::Kind::Plain, [this, service] { actionLoginIn(service); });
    const Picture picture = Picture::named(icon).resized({Metric::tabIcon, Metric::tabIcon});
    button->setPicture(picture);
    // Picture and fill are repeated for the disabled state, so these buttons keep their look while
    // a login is running.
    button->setPicture(picture, Button::State::Disabled);
    button->setPicturePlace(Button::PicturePlace::Before, Metric::cardMargin);
    button->setFill(Color::card);
    button->setFill(Color::card, Button::State::Disabled);
    button->setCornerRadius(Metric::cardRadius);
    return button;
}

void KemlinLoginViewController::connectFields()
{
    userName_->onChanged = [this] {
        problem_->setText({});
        completions_->setCompletions(EmailFilter::filterEmails(userName_->text()));
    };
    // The list sees the field's keys first. A Return without a marked row comes back as unused,
    // which leaves it to onReturn.
    userName_->onKey = [this](const QKeyEvent& key) { return completions_->handleKey(key); };
    // Moving on to the password ends editing here, and that closes the list.
    userName_->onEndEditing = [this] { completions_->setCompletions({}); };
    userName_->onCleared = [this] { password_->setText({}); };
    userName_->onReturn = [this] { password_->beginEditing(); };
    // Choosing replaces the whole name, since the completions are full addresses and not just
    // endings.
    completions_->onChosen = [this](const QString& address) {
        userName_->setText(address);
        password_->beginEditing();
    };
    password_->onChanged = [this] { problem_->setText({}); };
    password_->onReturn = [this] { actionLogin(); };
}

void KemlinLoginViewController::viewDidLayoutSubviews()
{
    const double cardWidth = view()->width() - 2 * Metric::cardMargin;
    const double textWidth = view()->width() - 2 * kTextEdge;
    // Includes the gap beneath the tip. Without a tip it is 0, so the card moves up to the top
    // margin, and the max below keeps the label's height from turning negative.
    const double tipHeight = tip_.isEmpty() ? 0 : tipLabel_->heightForWidth(textWidth) + Metric::cardMargin;
    tipLabel_->setFrame(kTextEdge, Metric::margin, textWidth, std::max(0.0, tipHeight - Metric::cardMargin));
    card_->setFrame(Metric::cardMargin, Metric::margin + tipHeight, cardWidth, 2 * kFieldHeight);
    userName_->setFrame(0, 0, cardWidth, kFieldHeight);
    password_->setFrame(0, kFieldHeight, cardWidth, kFieldHeight);
    // Starts at the lower edge of the name field and keeps the height that setCompletions gave it;
    // only place and width are decided here.
    completions_->setFrame(Metric::cardMargin, card_->frame().top() + kFieldHeight, cardWidth, completions_->height());

    problem_->setFrame(kTextEdge, card_->frame().bottom(), textWidth, Type::caption.lineHeight + Metric::margin);
    login_->setFrame(kTextEdge, problem_->frame().bottom(), textWidth, Metric::button);
    ring_->setCenter({kTextEdge, Metric::button / 2});
    register_->setFrame(kTextEdge + textWidth / 3, login_->frame().bottom() + Metric::cardMargin, textWidth / 3,
                        Metric::touchTarget);

    others_->setFrame(kTextEdge, register_->frame().bottom() + kTextEdge, textWidth, Type::caption.lineHeight);
    qq_->setFrame(Metric::cardMargin, others_->frame().bottom() + Metric::cardMargin,
                  (cardWidth - Metric::cardMargin) / 2, kFieldHeight);
    sina_->setFrame(qq_->frame().translated(qq_->width() + Metric::cardMargin, 0));
}

void KemlinLoginViewController::viewWillAppear(bool animated)
{
    KemlinHideInputViewContoller::viewWillAppear(animated);
    // An account of QQ or Sina Weibo has a name such as "小林@cqq", which has no password here.
    const QString lastUser = DictSettings::sharedInstance().lastLoginUser();
    if (userName_->text().isEmpty() && lastUser.indexOf('@') > 0 && lastUser.section('@', -1).contains('.'))
        userName_->setText(lastUser);
}

void KemlinLoginViewController::viewDidAppear(bool animated)
{
    KemlinHideInputViewContoller::viewDidAppear(animated);
    // Still InBrowser on return means that the page was left without a login, because
    // loginInWebViewDone would have moved on to Waiting. The key of that login is given up and the
    // form opens again.
    if (state_ == State::InBrowser) {
        AuthServer::sharedInstance().abandonWebLogin();
        setState(State::Idle);
    } else if (state_ == State::Idle) {
        (userName_->text().isEmpty() ? userName_ : password_)->beginEditing();
    }
}

void KemlinLoginViewController::willRelease()
{
    // Ends the requests' owner first, so that no answer calls back into a screen that is being
    // released.
    attempt_.endLifetime();
    AuthServer::sharedInstance().abandonWebLogin();
    KemlinHideInputViewContoller::willRelease();
}

// The one place that changes state_, so that the controls agree with it. InBrowser and LoggedIn
// lock the form like Waiting does, but without the spinner.
void KemlinLoginViewController::setState(State state)
{
    state_ = state;
    for (Button* button : {login_, register_, qq_, sina_})
        button->setEnabled(state == State::Idle);
    card_->userInteractionEnabled = state == State::Idle;
    login_->setTitle(state == State::Waiting ? "正在登录" : "登录");
    if (state == State::Waiting)
        ring_->start();
    else
        ring_->stop();
}

void KemlinLoginViewController::actionLogin()
{
    // Return in the password field leads here too, past the disabled button.
    if (state_ != State::Idle)
        return;
    const QString name = userName_->text();
    const QString password = password_->text();
    if (name.isEmpty() || password.isEmpty()) {
        (name.isEmpty() ? userName_ : password_)->beginEditing();
        return Toast::show(name.isEmpty() ? "用户名不能为空" : "密码不能为空");
    }

    beginWaiting();
    Toast::show("正在登录");
    const auto& settings = DictSettings::sharedInstance();
    // authServerPC holds the stored token. If the fields match the last user and that token, the
    // existing session is checked instead of logging in anew. After a logout the token is empty,
    // and an empty password has been turned away above, so the two cannot match then.
    if (name == settings.lastLoginUser() && password == settings.authServerPC()) {
        return AuthServer::sharedInstance().autoLogin(
            attempt_, [this](bool valid) { finish(valid ? std::nullopt : std::optional(LoginError::SessionExpired)); });
    }
    AuthServer::sharedInstance().loginWithUserName(attempt_, name, password, [this](std::optional<LoginError> error) {
        if (!error)
            DictStatistics::logLoginDoneEventFrom("qwo");
        finish(error);
    });
}

// Falls back to the web page if there is no route to an app or the route returns false.
void KemlinLoginViewController::actionLoginIn(OutsideLogin::Service service)
{
    hideInput();
    // The other app may never answer, so the screen stays usable meanwhile.
    const auto& throughApp = routes().logInThroughApp;
    if (!throughApp ||
        !throughApp(attempt_, service, [this](const OutsideLogin& granted) { loginDoneWithData(granted); }))
        loginInWebViewWithTp(service == OutsideLogin::Service::QQ ? AuthServer::kQQ : AuthServer::kSina);
}

void KemlinLoginViewController::loginDoneWithData(const OutsideLogin& granted)
{
    // The form stayed open while the other app was asked, so another login may have begun or
    // finished since. The late grant is then dropped.
    if (state_ != State::Idle)
        return;
    beginWaiting();
    DictStatistics::logLoginDoneEventFrom(granted.service == OutsideLogin::Service::QQ ? "qq" : "sina");
    AuthServer::sharedInstance().loginWithToken(attempt_, granted.token, granted.openId,
                                                [this](std::optional<LoginError> error) { finish(error); });
}

void KemlinLoginViewController::loginInWebViewWithTp(const QString& tp)
{
    beginWaiting();
    AuthServer::sharedInstance().loginURLWithTp(attempt_, tp, [this](const AuthServer::WebLogin& start) {
        if (start.error)
            finish(start.error);
        else
            openLoginPage(start.page);
    });
}

void KemlinLoginViewController::openLoginPage(const QUrl& page)
{
    // The person is on the way out.
    if (!isActive())
        return setState(State::Idle);
    // Set before the push, so that viewDidAppear can tell a return from the browser from a first
    // appearance.
    setState(State::InBrowser);
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    browser->setCanShare(false);
    browser->setDoNotCache(true);
    // Reaching the success page is the sign that the person has logged in there; only then is the
    // account fetched.
    browser->setMagicUrl(AuthServer::loginSuccessURL().toString(), attempt_, [this] { loginInWebViewDone(); });
    browser->openURL(page.toString(QUrl::FullyEncoded));
    push(browser);
}

void KemlinLoginViewController::loginInWebViewDone()
{
    // Has to leave InBrowser before this screen appears again, or viewDidAppear would abandon the
    // login that is just being completed.
    beginWaiting();
    AuthServer::sharedInstance().requestUserInfoAndCookie(attempt_,
                                                          [this](std::optional<LoginError> error) { finish(error); });
}

void KemlinLoginViewController::actionRegister()
{
    hideInput();
    const QUrl page = AuthServer::registrationURL();
    if (page.isEmpty())
        return problem_->setText("还没有设置服务器，暂时无法注册");
    Links::openInSafari(page.toString(QUrl::FullyEncoded));
    DictStatistics::logBasicEventWithType(EventType::Action, "auth_regedit_qwo");
}

void KemlinLoginViewController::beginWaiting()
{
    hideInput();
    problem_->setText({});
    setState(State::Waiting);
}

// No error means success. The state becomes LoggedIn and not Idle, so that no second login starts
// in the half second before the screen goes.
void KemlinLoginViewController::finish(std::optional<LoginError> error)
{
    Toast::show(error ? "登录失败" : "登录成功");
    setState(error ? State::Idle : State::LoggedIn);
    if (error) {
        problem_->setText(describe(*error));
        // Only a wrong password is worth retyping, and only if one was typed here; a login through
        // another service may have left the field empty. The focus is set after the state is Idle
        // again, because the card takes no input before that.
        if (error == LoginError::WrongPassword && !password_->text().isEmpty()) {
            password_->beginEditing();
            password_->selectAll();
        }
        return;
    }
    // The sync follows even if the person has left the screen by then.
    MainQueue::after(Owner::app(), 500ms, [screen = weak_from_this()] {
        // The screen is held weakly and may be gone or out of its navigation by now. It is removed
        // by name, not as whatever lies on top.
        if (const auto shown = screen.lock(); shown && shown->navigationController())
            shown->navigationController()->remove(shown.get());
        firstSync();
    });
}
