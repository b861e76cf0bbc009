#pragma once

#include <QString>

/// Books are styled for a wide window that scrolls. Here they get a page of 280 points that does not.
///
/// What can be overruled whatever its value, the packaged style sheet overrules. This is for the rest.
namespace NarrowPage {

/// Rewrites the declarations that would squeeze text, keep it from breaking into lines and pages, or keep its size from
/// following the reader's. Everything else stays as it is written, and a second pass changes nothing.
QString fit(const QString& css);
/// The same for a `style` attribute, which also loses its "!important": no sheet could overrule that.
QString fitAttribute(const QString& style);

/// Gives the sizes in a page back as the book had them, in points, for a reader that works them out by itself.
QString withFixedSizes(const QString& html);

} // namespace NarrowPage
