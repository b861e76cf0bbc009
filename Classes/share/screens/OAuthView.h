#pragma once

#include "core/MainQueue.h"
#include "share/screens/ShareScreen.h"

class WebView;

/// A service's page on which a person lets the app act for them. It ends when the page goes on to the callback address,
/// which is never loaded.
class OAuthView : public ShareScreen {
public:
    using Values = QHash<QString, QString>;

    /// A callback that is no whole address, such as "null", leads from the page's.
    OAuthView(Owner owner, const QString& title, QUrl page, const QString& callback);

    /// The view has closed, with the query of the last address.
    std::function<void(const Values&)> onFinish;

protected:
    void viewDidLoad() override;

    /// Nothing for an address that is to be loaded.
    virtual std::optional<Values> completionOf(const QUrl& url) const;

    const QUrl page;

private:
    void load();
    void loadDidEnd(bool failed);

    const QUrl callback_;
    WebView* web_ = nullptr;
    View* error_ = nullptr;
    Timer patience_;
    bool finishing_ = false;
};
