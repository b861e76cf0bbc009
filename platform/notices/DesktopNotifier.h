#pragma once

#include <QString>
#include <QVariantMap>

#include <functional>

struct DesktopNotice {
    /// A notice replaces the shown one with the same key.
    QString key;
    QString title;
    QString body;
    /// Handed back when a person clicks the notice.
    QVariantMap userInfo;
};

/// Notices outside the window, through the desktop's notification service. Main thread only.
namespace DesktopNotifier {

void show(const DesktopNotice& notice);
void cancel(const QString& key);

/// What a click on a notice does. Some desktops give a token with it, for `Foreground`.
void setClickHandler(std::function<void(const QVariantMap& userInfo, const QByteArray& token)> handler);
void click(const DesktopNotice& notice, const QByteArray& token = {});

/// Sends notices elsewhere than to the desktop, for tests.
void setPresenter(std::function<void(const DesktopNotice&)> presenter);

} // namespace DesktopNotifier
