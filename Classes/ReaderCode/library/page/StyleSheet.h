#pragma once

#include "books/markup/BookLink.h"

#include <QStringList>

/// Makes the style of one page fit for a page that it shares with others.
namespace StyleSheet {

struct Scoped {
    /// Safe inside a `style` element.
    QString rules;
    /// The addresses of the sheets that it imports.
    QStringList imports;
};

/// The element that takes the place of a page's `html` and `body`.
struct Block {
    QString id;
    /// Theirs. The element itself has none of them.
    QStringList classes;
};

/// Confines every rule to the block, and fits it to the narrow page.
Scoped scope(const QString& css, const Block& block, const LinkMover& move);

/// Rewrites every url(); one that leads out of the book becomes "none".
QString moveUrls(const QString& css, const LinkMover& move);

} // namespace StyleSheet
