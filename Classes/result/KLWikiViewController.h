#pragma once

#include "kit/screens/BSBaseViewController.h"

#include <QJsonValue>

class DictResultWebView;
class StateView;
struct DictAnswer;
struct PageLink;

/// A screen with one long page: an encyclopedia entry, a list of related entries, or one dictionary's full entry.
/// Each request gets a screen of its own, which asks the server, waits, fails and retries by itself.
class KLWikiViewController : public BSBaseViewController {
public:
    struct Request {
        enum class Kind { FullEntry, Wiki, WikiList };
        Kind kind = Kind::Wiki;
        QString query;
        /// For a full entry: its dictionary, and the entry itself where the server need not be asked.
        QString dictId;
        QJsonValue model;
    };

    /// Pushes the screen, unless `from` is covered already, as it is at the second of two quick presses.
    static void open(ViewController& from, Request request);
    /// The encyclopedia's entry for `term`.
    static void search(ViewController& from, const QString& term) { open(from, {Request::Kind::Wiki, term}); }

    explicit KLWikiViewController(Request request);

protected:
    void viewDidLoad() override;
    void scrollToTop() override;

private:
    void followLink(const PageLink& link);
    void load();
    void receive(const DictAnswer& answer);
    void renderResult(const DictAnswer& answer);
    void renderFullResult(const QString& id, const QJsonValue& model);
    void showOnly(View* shown);
    void showNoResult();

    Request request_;
    DictResultWebView* webView_ = nullptr;
    View* loading_ = nullptr;
    StateView* emptyView_ = nullptr;
    StateView* errorView_ = nullptr;
};
