#pragma once

#include "core/Http.h"
#include "kit/ShareItem.h"
#include "share/base/TextLimit.h"

class ShareForm;

struct ShareOutcome {
    enum class Kind {
        Finished,
        Failed,
        /// It went out, but whether the target has it was never said.
        Unanswered,
        Cancelled,
        Queued,
    };

    Kind kind;
    /// What went wrong, if that is known.
    QString error;
};

/// Takes one item to one target: prepare, authorise, show the form, validate, send. A target overrides the steps that
/// it does differently, and is the owner of everything that it waits for.
///
/// A sharer keeps itself alive from `start` until it has reported, which it does once. A failure while the form is
/// open is shown there and ends nothing: the text can be sent again, and giving up then reports that failure.
class Sharer : public Lifetime, public std::enable_shared_from_this<Sharer> {
public:
    virtual ~Sharer() = default;

    /// The class name, by which menus and the offline queue make it.
    virtual QString name() const = 0;
    virtual QString title() const = 0;
    /// It has its keys, and its app if it needs one.
    virtual bool isAvailable() const = 0;
    /// Forgets who has let it post, so that the next share asks again.
    virtual void logout() const {}

    std::function<void(const ShareOutcome&)> shareDelegate;
    /// Shows nothing and asks nothing.
    bool quiet = false;

    /// Replaces any share that still waits for a person or for another app.
    void start(ShareItem item);
    /// Goes on with a text that was written earlier: sends it when quiet, and otherwise shows it in the form.
    void resume(ShareItem item, const QString& status);

    static void cancelAll();

protected:
    virtual void share();
    /// Composes `status`. False when that takes a while, and the sharer will call `proceed` itself.
    virtual bool prepareItem() { return true; }
    void proceed();

    virtual bool isAuthorized() const { return true; }
    /// Ends with `authDidFinish`, `authDidCancel` or `sendDidFail`.
    virtual void promptAuthorization() {}
    void authDidFinish();
    void authDidCancel();

    virtual void show() { showForm(); }
    void showForm();
    /// What the form counts by.
    virtual TextLimit textLimit() const { return {}; }
    virtual bool validate() const { return textLimit().allows(status); }
    /// Whether what is sent without a network waits in the offline queue.
    virtual bool canShareOffline() const { return true; }
    void tryToSend();
    virtual void send() = 0;

    void sendDidStart();
    /// Another app has the item now, and may never answer.
    void waitForPeer();
    /// The chat apps agree on their codes: 0 is sent, -2 is that the person went back.
    void peerDidAnswer(int code);
    void sendDidFinish();
    void sendDidFail(const QString& error = {});
    /// With what the service says, if it has said anything.
    void sendDidFail(const Http::Response& response);
    void sendDidCancel();
    /// Reports without a word to the person.
    void end(const ShareOutcome& outcome);

    void displayActivity(const QString& text);
    void hideActivity();

    /// "#topic#", or nothing for an item without one.
    QString topicTag() const;
    /// A micro-blog post: the topic, the words, and the app's own account.
    QString postOf(const QStringList& words) const;
    /// Asks the maker's short-link service, and puts its answer in the place of the item's link if it is one.
    void shortenURL(std::function<void()> next);
    void shortenURLAt(const QUrl& service, std::function<QString(const Http::Response&)> read,
                      std::function<void()> next);

    /// The user default under which a target keeps its login.
    QString userInfoKey() const { return "kSharer" + name().remove("Sharer") + "UserInfo"; }

    bool isPicture() const { return item.kind == ShareItem::Kind::Image; }
    bool isLink() const { return item.kind == ShareItem::Kind::Link; }

    ShareItem item;
    /// The text to post.
    QString status;

private:
    void begin(ShareItem given);
    void fail(const ShareOutcome& outcome, const QString& words);
    void whenAuthorized(std::function<void()> action);
    /// The person or the app's end cuts the share short, perhaps after it went out.
    void giveUp();

    std::function<void()> pendingAction_;
    std::weak_ptr<ShareForm> form_;
    std::optional<ShareOutcome> shownFailure_;
    bool sending_ = false;
    bool showsActivity_ = false;
};
