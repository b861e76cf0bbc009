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

/// Confines every rule to the element `blockId`, which takes the place of `html` and `body`.
Scoped scope(const QString& css, const QString& blockId, const LinkMover& move);

/// Rewrites every url(); one that leads out of the book becomes "none".
QString moveUrls(const QString& css, const LinkMover& move);

} // namespace StyleSheet
