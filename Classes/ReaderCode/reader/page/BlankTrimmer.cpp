/*
 * Cuts blanks from the edges of text blocks in one pass over the HTML, without building a tree.
 * Tags and runs of text are met in order, and blank runs are held back until the next thing that
 * shows, or the end of the block, decides whether they go. The cuts are only noted on the way, and
 * the result is put together from what lies between them. Since tags, runs and cuts are all views,
 * the source string must stay alive and unchanged until then.
 */
#include "reader/page/BlankTrimmer.h"

#include <algorithm>
#include <vector>

namespace {

constexpr QStringView kNoBreakSpace = u"&nbsp;";
constexpr QStringView kTrimmed[] = {u"p", u"div", u"h1", u"h2", u"h3"};
/// A block's text begins and ends inside these as well.
constexpr QStringView kInline[] = {u"span", u"a", u"b", u"i", u"em", u"strong", u"font", u"small", u"big", u"u"};
constexpr QStringView kVerbatim[] = {u"pre", u"code", u"tt", u"kbd", u"samp", u"math", u"svg", u"style"};

bool isAmong(QStringView name, const auto& names)
{
    return std::ranges::any_of(names, [&](QStringView one) { return name.compare(one, Qt::CaseInsensitive) == 0; });
}

bool isBlank(QChar character)
{
    return character.isSpace() || character == '*';
}

QStringView withoutLeadingBlanks(QStringView text)
{
    // `&` is not a blank itself, so finding it in front means that the whole entity matched and is
    // taken off in one piece. The trailing side relies on `;` in the same way.
    while (!text.isEmpty() && (isBlank(text.front()) || text.startsWith(kNoBreakSpace)))
        text = text.sliced(text.front() == '&' ? kNoBreakSpace.size() : 1);
    return text;
}

QStringView withoutTrailingBlanks(QStringView text)
{
    while (!text.isEmpty() && (isBlank(text.back()) || text.endsWith(kNoBreakSpace)))
        text.chop(text.back() == ';' ? kNoBreakSpace.size() : 1);
    return text;
}

struct Tag {
    /// The one at the start of `html`.
    explicit Tag(QStringView html)
    {
        qsizetype end = 0;
        // A `>` inside double quotes does not end the tag, as in `<p title="a>b">`. If none is
        // found, the tag takes in the rest of the text, which still lets the caller's loop finish.
        for (bool quoted = false; end < html.size() && (quoted || html[end] != '>'); ++end)
            quoted ^= html[end] == '"';
        whole = html.left(end + 1);
        closes = whole.startsWith(u"</");
        name = whole.sliced(closes ? 2 : 1);
        name = {name.begin(), std::ranges::find_if_not(name, [](QChar letter) { return letter.isLetterOrNumber(); })};
    }

    bool keepsBlanks() const
    {
        return isAmong(name, kVerbatim) || whole.contains(u"white-space:pre") || whole.contains(u"white-space: pre");
    }

    QStringView whole;
    QStringView name;
    bool closes = false;
};

class Trimmer {
public:
    explicit Trimmer(QStringView html) : html_(html) {}

    QString run()
    {
        for (QStringView rest = html_; !rest.isEmpty();) {
            if (rest.front() == '<') {
                const Tag tag(rest);
                passTag(tag);
                rest = rest.sliced(tag.whole.size());
            } else {
                // After the last tag `indexOf` gives -1, for which `left` answers the whole rest.
                const QStringView text = rest.left(rest.indexOf('<'));
                if (verbatimDepth_ == 0)
                    passText(text);
                rest = rest.sliced(text.size());
            }
        }
        return withoutCuts();
    }

private:
    enum class Place { AtBlockStart, InText, Elsewhere };

    void passTag(const Tag& tag)
    {
        if (verbatimDepth_ > 0) {
            // Only tags of the name that opened the stretch are counted, so a `pre` inside a `pre`
            // does not end it early, and other tags inside have no effect.
            if (tag.name == verbatim_)
                verbatimDepth_ += tag.closes ? -1 : 1;
        } else if (!tag.closes && tag.keepsBlanks()) {
            verbatim_ = tag.name;
            verbatimDepth_ = 1;
            passContent();
        } else if (isAmong(tag.name, kTrimmed)) {
            // A block in which nothing showed is still `AtBlockStart` at its end, so `<p>* *
            // *</p>` keeps its text.
            if (tag.closes && place_ == Place::InText)
                cutBlanks();
            blanks_.clear();
            place_ = tag.closes ? Place::Elsewhere : Place::AtBlockStart;
        } else if (!isAmong(tag.name, kInline)) {
            passContent();
        }
    }

    void passText(QStringView text)
    {
        const QStringView words = withoutTrailingBlanks(withoutLeadingBlanks(text));
        if (words.isEmpty())
            return blanks_.push_back(text);
        // In `<p>&nbsp;<b> Hi </b> </p>` the entity is already waiting when " Hi " arrives. Its
        // leading blank joins it and `passContent` cuts both; the trailing one waits with the
        // blank after `</b>` until `</p>` cuts them, leaving `<p><b>Hi</b></p>`.
        blanks_.emplace_back(text.begin(), words.begin());
        passContent();
        blanks_.emplace_back(words.end(), text.end());
    }

    void passContent()
    {
        if (place_ == Place::AtBlockStart)
            cutBlanks();
        // In the middle of a block the waiting runs turn out to be blanks between words, so they
        // are forgotten and stay in the text.
        blanks_.clear();
        place_ = Place::InText;
    }

    void cutBlanks() { cuts_.insert(cuts_.end(), blanks_.begin(), blanks_.end()); }

    QString withoutCuts() const
    {
        QString trimmed;
        trimmed.reserve(html_.size());
        const QChar* done = html_.begin();
        for (const QStringView cut : cuts_) {
            trimmed += QStringView(done, cut.begin());
            done = cut.end();
        }
        return trimmed += QStringView(done, html_.end());
    }

    const QStringView html_;
    Place place_ = Place::Elsewhere;
    /// The runs since the last thing that shows.
    std::vector<QStringView> blanks_;
    // In text order and without overlap, because `blanks_` is emptied after each cut.
    // `withoutCuts` depends on this when it copies the pieces between them.
    std::vector<QStringView> cuts_;
    QStringView verbatim_;
    int verbatimDepth_ = 0;
};

} // namespace

QString trimTitleBlank(const QString& html)
{
    return Trimmer(html).run();
}
