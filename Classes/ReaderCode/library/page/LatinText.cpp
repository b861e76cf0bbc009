#include "books/page/LatinText.h"

#include <QRegularExpression>

namespace {

constexpr QByteArrayView kSigns = " data-latin";
constexpr QByteArrayView kProse = R"( data-latin="prose")";
/// Anything shorter may be a line of a poem or a title, whose alignment is the book's business.
constexpr std::size_t kShortestProse = 80;

bool holdsChinese(MarkupNode node)
{
    // The first bytes, in UTF-8, of U+3000 to U+9FFF.
    if (std::ranges::any_of(node.content(), [](unsigned char byte) { return byte >= 0xE3 && byte <= 0xE9; }))
        return true;
    for (MarkupNode child = node.firstChild(); child; child = child.nextSibling()) {
        if (holdsChinese(child))
            return true;
    }
    return false;
}

bool isLatin(MarkupNode element)
{
    static const QRegularExpression letter(R"(\p{L})");
    return !holdsChinese(element) && element.text().contains(letter);
}

bool holdsSharedSign(std::string_view text)
{
    constexpr std::string_view kSigns[] = {"“", "”", "‘", "’", "—", "…"};
    return std::ranges::any_of(kSigns, [&](std::string_view sign) { return text.find(sign) != text.npos; });
}

} // namespace

QByteArrayView LatinText::markOfElement(MarkupNode element)
{
    QByteArrayView mark;
    for (MarkupNode child = element.firstChild(); child && mark != kProse; child = child.nextSibling()) {
        if (child.content().size() >= kShortestProse)
            mark = kProse;
        else if (holdsSharedSign(child.content()))
            mark = kSigns;
    }
    return !mark.isEmpty() && isLatin(element) ? mark : QByteArrayView();
}

QByteArrayView LatinText::markOfPage(MarkupNode body)
{
    if (!isLatin(body))
        return {};
    return std::size_t(body.text().simplified().size()) >= kShortestProse ? kProse : markOfElement(body);
}
