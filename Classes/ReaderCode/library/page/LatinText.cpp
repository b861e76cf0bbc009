#include "books/page/LatinText.h"

#include <QRegularExpression>

#include <unordered_set>

namespace {

constexpr QByteArrayView kSigns = " data-latin";
constexpr QByteArrayView kProse = R"( data-latin="prose")";
constexpr QByteArrayView kLines = R"( data-latin="lines")";
/// A page with less text has a single line at every size.
constexpr qsizetype kShortestProse = 24;
/// A shorter paragraph in a Chinese text may be a title, whose alignment is the book's business. In letters: a Chinese
/// character counts two.
constexpr int kShortestParagraph = 40;
/// Two thirds of a line at the largest size. With so many letters in a row, some line has few gaps to stretch.
constexpr int kLongestPhrase = 16;

using Names = std::unordered_set<std::string_view>;
const Names kRunningText{"p", "div", "li", "dd", "dt", "td", "th", "blockquote", "section", "article", "aside"};
const Names kOtherBlocks{"h1", "h2", "h3", "h4", "h5",    "h6",    "pre",   "center", "figure", "figcaption",
                         "ul", "ol", "dl", "tr", "table", "tbody", "thead", "tfoot",  "caption"};

/// Whether a character of three bytes in UTF-8 that begins with this one is U+3000 to U+9FFF.
bool beginsChinese(unsigned char byte)
{
    return byte >= 0xE3 && byte <= 0xE9;
}

/// Full-width punctuation, which Chinese text shares with others.
constexpr unsigned char kBeginsWideSign = 0xEF;

bool holdsChinese(MarkupNode node)
{
    if (std::ranges::any_of(node.content(), beginsChinese))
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

bool holdsSharedSign(MarkupNode element)
{
    constexpr std::string_view kShared[] = {"“", "”", "‘", "’", "—", "…"};
    for (MarkupNode child = element.firstChild(); child; child = child.nextSibling()) {
        const std::string_view text = child.content();
        if (std::ranges::any_of(kShared, [&](std::string_view sign) { return text.find(sign) != text.npos; }))
            return true;
    }
    return false;
}

/// The text that a block sets in lines of its own, blocks inside it left out.
class Lines {
public:
    explicit Lines(MarkupNode block) { addChildren(block); }

    bool holdPhrase() const { return length_ >= kShortestParagraph && longest_ >= kLongestPhrase; }

private:
    void addChildren(MarkupNode parent)
    {
        for (MarkupNode node = parent.firstChild(); node && !holdPhrase(); node = node.nextSibling()) {
            addText(node.content());
            if (!kRunningText.contains(node.name()) && !kOtherBlocks.contains(node.name()))
                addChildren(node);
        }
    }

    void addText(std::string_view text)
    {
        for (const unsigned char byte : text) {
            const bool isBlank = byte <= ' ';
            if (beginsChinese(byte) || byte == kBeginsWideSign) {
                length_ += 2;
                phrase_ = 0;
            } else if ((byte & 0xC0) != 0x80 && !(isBlank && wasBlank_)) {
                ++length_;
                longest_ = std::max(longest_, ++phrase_);
            }
            wasBlank_ = isBlank;
        }
    }

    int length_ = 0;
    int phrase_ = 0;
    int longest_ = 0;
    bool wasBlank_ = true;
};

} // namespace

QByteArrayView LatinText::markOfElement(MarkupNode element)
{
    const bool isRagged = kRunningText.contains(element.name()) && Lines(element).holdPhrase();
    if ((isRagged || holdsSharedSign(element)) && isLatin(element))
        return isRagged ? kProse : kSigns;
    return isRagged ? kLines : QByteArrayView();
}

QByteArrayView LatinText::markOfPage(MarkupNode body)
{
    if (!isLatin(body))
        return {};
    return body.text().simplified().size() >= kShortestProse ? kProse : markOfElement(body);
}
