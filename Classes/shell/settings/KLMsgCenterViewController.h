#pragma once

#include "core/Http.h"
#include "kit/screens/BSBaseViewController.h"

class SettingsList;
class StateView;

/// Messages from the store's server, newest first.
///
/// The server answers {"messages": [{"id", "title", "content", "date"}, …]}, starting below `startId` when one is
/// given.
class KLMsgCenterViewController : public BSBaseViewController {
protected:
    void viewDidLoad() override;
    void scrollToTop() override;

private:
    void requestMessages();
    void receive(const Http::Response& response);
    void addMessage(const QJsonObject& message);

    SettingsList* list_ = nullptr;
    StateView* state_ = nullptr;
    View* more_ = nullptr;
    QString lastId_;
    bool hasMessages_ = false;
    Lifetime request_;
};
