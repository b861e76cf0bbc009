/*
 * Wraps a publisher's fragment in a whole HTML document with the app's fonts and colours, and
 * loads it with scripts off. Links come back through `onWebLink`, if they were tapped and hold a
 * web address.
 */
#include "store/parts/ForeignPage.h"

#include "core/Http.h"

namespace {

QString styleSheet(const QMarginsF& padding)
{
    // The four paddings follow the CSS order: top, right, bottom, left. The percent sign in "100%"
    // has no digit after it, so `arg()` does not take it for a placeholder.
    return QString("body { margin: 0; padding: %1px %2px %3px %4px; color: %5; overflow-wrap: anywhere;"
                   " font: %6px/%7px Inter, 'Noto Sans CJK SC', sans-serif }"
                   "p, ul, ol, blockquote { margin: 0 0 8px } body > :last-child { margin-bottom: 0 }"
                   "ul, ol { padding-left: 20px } h1, h2, h3 { font-size: 1.1em; margin: 16px 0 8px }"
                   "img, video, table { max-width: 100%; height: auto } a { color: %8; text-decoration: none }")
        .arg(padding.top())
        .arg(padding.right())
        .arg(padding.bottom())
        .arg(padding.left())
        .arg(Color::ink.name())
        .arg(Type::meaning.size)
        .arg(Type::meaning.lineHeight)
        .arg(Color::link.name());
}

} // namespace

ForeignPage::ForeignPage(QMarginsF padding) : WebView(Scripts::Off), padding_(padding)
{
    showsWebPictures = true;
    onLink = [this](const Link& link) {
        if (const QUrl url(link.text); link.tapped && Http::isWebAddress(url) && onWebLink)
            onWebLink(url);
    };
}

void ForeignPage::show(const QString& fragment)
{
    // Stores the new text and compares the old one in a single step. Before the first call
    // `fragment_` holds nothing, which differs even from an empty string, so the first text is
    // loaded in any case.
    if (std::exchange(fragment_, fragment) == fragment)
        return;
    loadHtml(R"(<!doctype html><html lang="zh"><head><meta charset="utf-8">)"
             R"(<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1"><style>)" +
             styleSheet(padding_) + "</style></head><body>" + fragment + "</body>");
}
