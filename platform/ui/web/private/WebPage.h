#pragma once

#include <QObject>
#include <QPointer>
#include <QUrl>

#include <functional>

class QQuickItem;
class WebView;

/// The engine's view inside a WebView, and the calls by which its QML reports. It outlives the WebView by a second.
class WebPage : public QObject {
    Q_OBJECT

public:
    WebPage(WebView& view, bool runsPageScripts);
    ~WebPage() override;

    /// The view has gone.
    void retire();

    QQuickItem* item() const { return item_; }
    /// The item that hears events. It comes late, and anew when the page's process changes.
    QQuickItem* surface() const;

    /// The address one step back (-1) or forward (1).
    QUrl neighbourInHistory(int step) const;
    /// Has the engine keep to the own page that it was asked for, until that has come.
    void insist();
    void inject(const QString& source, bool inPageWorld);
    void ask(const QString& script, bool inPageWorld, int ticket);

    Q_INVOKABLE bool mayNavigate(const QUrl& url, bool tapped, bool redirected, bool mainFrame);
    /// Pages trust what requests trust.
    Q_INVOKABLE bool trustsDespite(const QVariant& certificateError) const;
    Q_INVOKABLE void windowWanted(const QUrl& url);
    Q_INVOKABLE void loadEnded(const QUrl& url, bool loaded);
    /// The engine calls it failed without a reason.
    Q_INVOKABLE void loadLost(const QUrl& url);
    /// The engine has dropped it: for another load, or since it turned out to be a file, which the engine does not
    /// show.
    Q_INVOKABLE void loadStopped(const QUrl& url);
    Q_INVOKABLE void progressed(int percent);
    Q_INVOKABLE void placeChanged();
    Q_INVOKABLE void answered(int ticket, const QString& json);
    Q_INVOKABLE void heard(const QString& text, bool isError);
    Q_INVOKABLE void processEnded();

private:
    void awaitTarget();
    void later(std::function<void(WebView&)> step);

    WebView* view_;
    QPointer<QQuickItem> item_;
    /// What was asked for once more after it had been lost.
    QUrl askedAgain_;
};
