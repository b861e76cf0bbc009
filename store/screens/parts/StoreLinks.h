#pragma once

#include <QUrl>

class ViewController;

/// The links that lead into the store: "kldict://carvile/…" on feed cards and web pages, and "kldict://book?id=…".
namespace StoreLinks {

/// Asks the server what the link names, and pushes its page or its list.
void open(ViewController& from, const QUrl& link);

} // namespace StoreLinks
