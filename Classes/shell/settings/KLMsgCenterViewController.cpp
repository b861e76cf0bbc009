/*
 * Loads messages page by page and appends them as cards to one list. Each request passes the id of
 * the last message added, and receive() checks the answer before it hands the entries to
 * addMessage(), which moves that id on. A full page adds a button that starts the next request; an
 * error leaves the cards already shown in place.
 */
#include "shell/settings/KLMsgCenterViewController.h"

#include "core/Json.h"
#include "kit/widgets/ExceptionView.h"
#include "kit/widgets/SettingsList.h"
#include "kit/widgets/StateView.h"
#include "storecore/protocol/BSUtils.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {
constexpr int kPageLength = 20;
constexpr int kLongestText = 2000;
} // namespace

void KLMsgCenterViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("消息中心");
    list_ = view()->add<SettingsList>();
    list_->fillSuperview();
    state_ = view()->add<StateView>();
    state_->fillSuperview();
    requestMessages();
}

void KLMsgCenterViewController::scrollToTop()
{
    list_->scrollToTop();
}

// Serves the first load, the retry after a failure and the button for older messages. They differ
// only in `lastId_`, which is empty until a message has been added.
void KLMsgCenterViewController::requestMessages()
{
    state_->setHidden(true);
    startWaiting();
    request_.renewLifetime();
    Percent::Fields fields{{"len", QString::number(kPageLength)}};
    if (!lastId_.isEmpty())
        fields.prepend({"startId", lastId_});
    Http::get(request_, BSUtils::actRequestUrl("msg", fields),
              [this](const Http::Response& response) { receive(response); });
}

void KLMsgCenterViewController::receive(const Http::Response& response)
{
    stopWaiting();
    // Read before this page is added. With nothing on the screen a failure may fill it and offer a
    // retry; otherwise the messages stay.
    const bool first = !hasMessages_;
    const QJsonValue messages =
        Json::parseWithin(response.body, {.elements = kPageLength, .letters = kLongestText})["messages"];
    // A missing server does not count as a failure: the answer then holds no array, `toArray()`
    // yields an empty one, and the empty state appears.
    if (response.error != Http::Error::NoServer && (!response.ok() || !messages.isArray())) {
        if (first)
            state_->showFailure("消息没有加载出来", "请您检查网络是否连接或重新加载", [this] { requestMessages(); });
        else
            showExceptionView();
        return;
    }

    // Comes after the error check, so that after a failed request the old button is still there to
    // try again.
    if (more_)
        more_->setHidden(true);
    const QJsonArray page = messages.toArray();
    for (const QJsonValue& message : page)
        addMessage(message.toObject());
    if (!hasMessages_) {
        state_->showEmpty("bell", "还没有消息");
    } else if (page.size() >= kPageLength) {
        // Fewer than 20 entries mean the end. With exactly 40 messages the second page is full
        // too, so a third request is offered; it brings nothing and the button is gone.
        auto* more = new Button("更早的消息", Button::Kind::Plain, [this] { requestMessages(); });
        more->setTitleColor(Color::accent);
        more->resize({0, Metric::row});
        list_->addGroup();
        list_->addRow(more_ = more);
    }
    list_->setNeedsLayout();
}

void KLMsgCenterViewController::addMessage(const QJsonObject& message)
{
    hasMessages_ = true;
    // Entries are added in the server's order, so after a page this is the id of its last one,
    // where the next request starts.
    lastId_ = Json::text(message["id"]);
    auto* card = new View;
    const double width = view()->width() - 2 * (Metric::cardMargin + Metric::margin);
    double top = 12;
    const auto addText = [&](const char* key, TextStyle style, QColor color) {
        auto* label = card->add<Label>(Json::text(message[key]), style, color);
        label->setNumberOfLines(30);
        label->setFrame(Metric::margin, top, width, label->heightForWidth(width));
        top = label->frame().bottom() + 4;
    };
    addText("title", Type::row, Color::ink);
    addText("content", Type::value, Color::quiet);
    addText("date", Type::detail, Color::secondary);
    // `top` already lies 4 below the last text, so 8 more give 12 at the bottom, the same as above
    // the title.
    card->resize({0, top + 8});
    list_->addGroup();
    list_->addRow(card);
}
