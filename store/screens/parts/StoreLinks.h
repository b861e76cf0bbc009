#pragma once

#include <QUrl>

#include <functional>

struct BSMsgLibInfo;
class ViewController;

/// The links that lead into the store: "kldict://carvile/…" on feed cards and web pages, and "kldict://book?id=…".
namespace StoreLinks {

/// Asks the server what the link names, and pushes its page or its list.
void open(ViewController& from, const QUrl& link);
/// Says itself that it waits, and why it failed. `take` runs only while `from` is in front.
void askForItem(ViewController& from, const QString& id, std::function<void(const BSMsgLibInfo&)> take);

} // namespace StoreLinks
