/*
 * Builds a search bar from a text field and a cancel button, and in the full kind also a language
 * button and a prompt that replaces them while idle. Each proposed text is compared with
 * `acceptedText_` to find what was inserted, and only that part is judged. An accepted change goes
 * through `reportChange`, which moves `acceptedText_` on and tells the delegate; `setText` moves
 * it on silently. Buttons and Return end the editing before they call the delegate.
 */
#include "query/IndexQueryInputView.h"

#include "query/QueryLanguageChooser.h"
#include "query/QueryPrompt.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/TextField.h"
#include "util/KLUtils.h"

#include <QTextBoundaryFinder>

namespace {

constexpr double kSideButtonWidth = 55;

// Apart from the keycap test, the first code point decides for the whole grapheme, which must not
// be empty. `toUcs4` joins surrogates first: D83D DE00 becomes U+1F600, which lies in the last
// range. Both ends of a range belong to it.
bool isEmoji(QStringView grapheme)
{
    static constexpr std::pair<char32_t, char32_t> kRanges[] = {
        {0x00A9, 0x00A9}, {0x00AE, 0x00AE}, {0x2100, 0x263A}, {0x263C, 0x278A},  {0x2793, 0x27FF},
        {0x2934, 0x2935}, {0x2B05, 0x2B07}, {0x2B1B, 0x2B1C}, {0x2B50, 0x2B50},  {0x2B55, 0x2B55},
        {0x3030, 0x3030}, {0x303D, 0x303D}, {0x3297, 0x3299}, {0x1D000, 0x1F77F}};
    constexpr char16_t kKeycap = 0x20E3;
    const char32_t first = grapheme.toUcs4().first();
    return (grapheme.size() > 1 && grapheme[1] == kKeycap) ||
           std::ranges::any_of(kRanges, [first](auto range) { return first >= range.first && first <= range.second; });
}

/// What a change has put into the text, and where.
std::pair<qsizetype, QString> insertion(const QString& before, const QString& after)
{
    // The common prefix ends where the change starts. From "cat" to "cart" it is 2 long, the
    // common suffix is "t", and the result is {2, "r"}. A pure deletion gives an empty string.
    qsizetype start = std::ranges::mismatch(before, after).in2 - after.begin();
    // Two emoji may share their high surrogate. Stepping back keeps the pair whole, so that
    // `isEmoji` sees the real code point.
    if (start > 0 && after[start - 1].isHighSurrogate())
        --start;
    // The suffix may not reach into the prefix: from "aa" to "aaa" the prefix takes 2, the limit
    // is 2 - 2 = 0, and the insertion is {2, "a"}.
    qsizetype kept = 0;
    while (kept < std::min(before.size(), after.size()) - start && before.rbegin()[kept] == after.rbegin()[kept])
        ++kept;
    return {start, after.mid(start, after.size() - start - kept)};
}

} // namespace

IndexQueryInputView::IndexQueryInputView(Kind kind) : textView_(add<TextField>()), actionBtn_(add<Button>("取消"))
{
    setBackgroundColor(Color::bar);
    addHairline(Qt::BottomEdge, Color::barSeparator);
    setUpField();
    actionBtn_->setStyle(Type::input);
    actionBtn_->setTitleColor(Color::text);
    actionBtn_->onTap = [this] {
        resignFirstResponder();
        if (delegate)
            delegate->invokeCancel();
    };

    // Returns with `languageButton_` and `prompt_` still null, which is how `switchViews` and
    // `layoutSubviews` tell the kinds apart.
    if (kind == Kind::WithoutLanguageButton) {
        textView_->setPlaceholder("搜索资源");
        resize({Metric::screenWidth, Metric::navigationBar});
        return;
    }
    textView_->setPlaceholder(QueryPrompt::kText);
    addLanguageButton();
    prompt_ = add<QueryPrompt>(delegate);
    prompt_->setBackgroundColor(Color::page);
    // Half the height that `layoutSubviews` gives the prompt, so its ends are round.
    prompt_->setCornerRadius(Metric::searchField / 2);
    resize({Metric::screenWidth, kFullHeight});
    switchViews(false);
}

void IndexQueryInputView::setUpField()
{
    textView_->useSearchLook();
    textView_->setAccessibleName("搜索框");
    textView_->setStyle(Type::row);
    textView_->setTextColor(Color::ink);
    textView_->shouldChange = [this](const QString& proposed) {
        const auto [position, inserted] = insertion(acceptedText_, proposed);
        // Only a lone blank at the start is refused; a pasted " word" passes. Deletions insert
        // nothing and pass too.
        return !(position == 0 && inserted == " ") && !stringContainsEmoji(inserted);
    };
    textView_->onChanged = [this] { reportChange(); };
    textView_->onCleared = [] { DictStatistics::logBasicEventWithType(EventType::Action, "dict_clear"); };
    textView_->onReturn = [this] { textFieldShouldReturn(); };
    textView_->onBeginEditing = [this] {
        if (delegate)
            delegate->textBeginToInput(text());
    };
}

void IndexQueryInputView::addLanguageButton()
{
    languageButton_ = add<Button>(QueryLanguageChooser::shortTitle());
    languageButton_->setStyle(Type::input);
    languageButton_->setTitleColor(Color::text);
    languageButton_->onTap = [this] {
        resignFirstResponder();
        if (delegate)
            delegate->invokeLanguageSelection();
    };
    auto* chevron = languageButton_->add<ImageView>(Picture::icon("chevron_down", 11, Color::idle));
    chevron->userInteractionEnabled = false;
    chevron->setCenter({kSideButtonWidth / 2, 35.5});
}

void IndexQueryInputView::switchViews(bool editing)
{
    // The kind without a language button has no idle state, so its field and cancel button stay
    // visible.
    if (!prompt_)
        return;
    prompt_->setHidden(editing);
    for (View* view : std::initializer_list<View*>{languageButton_, textView_, actionBtn_})
        view->setHidden(!editing);
    setNeedsLayout();
}

QString IndexQueryInputView::text() const
{
    return textView_->text();
}

void IndexQueryInputView::setText(const QString& text)
{
    textView_->setText(text);
    // Must follow the field. Otherwise the next keystroke would be compared with an outdated text,
    // and parts of the text set here would count as inserted.
    acceptedText_ = text;
}

void IndexQueryInputView::clearEditer()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "dict_clear");
    // `setText` does not report, so the empty text is reported by hand.
    setText({});
    reportChange();
    becomeFirstResponder();
}

void IndexQueryInputView::becomeFirstResponder()
{
    textView_->beginEditing();
}

bool IndexQueryInputView::stringContainsEmoji(const QString& text)
{
    QTextBoundaryFinder graphemes(QTextBoundaryFinder::Grapheme, text);
    // `toNextBoundary` returns -1 past the end, which ends the loop, at once for an empty text.
    // The slices are therefore never empty, as `isEmoji` requires.
    for (qsizetype start = 0, end = 0; (end = graphemes.toNextBoundary()) > start; start = end) {
        if (isEmoji(QStringView(text).sliced(start, end - start)))
            return true;
    }
    return false;
}

void IndexQueryInputView::layoutSubviews()
{
    // Only the full kind starts under the status strip: of its `kFullHeight`, 43 remain for the
    // row in which field and buttons are centred.
    const double top = languageButton_ ? Metric::statusBar : 0;
    const double rowHeight = height() - top;
    const double fieldTop = Metric::snapped(top + (rowHeight - Metric::searchField) / 2);
    const double fieldLeft = languageButton_ ? kSideButtonWidth : Metric::cardMargin;
    textView_->setFrame(fieldLeft, fieldTop, width() - kSideButtonWidth - fieldLeft, Metric::searchField);
    actionBtn_->setFrame(width() - kSideButtonWidth, top, kSideButtonWidth, rowHeight);
    if (languageButton_) {
        languageButton_->setTitle(QueryLanguageChooser::shortTitle());
        languageButton_->setFrame(0, top, kSideButtonWidth, rowHeight);
        // Same top and height as the field, but wider, since the side buttons are hidden while the
        // prompt shows.
        prompt_->setFrame(Metric::margin, fieldTop, width() - 2 * Metric::margin, Metric::searchField);
    }
}

void IndexQueryInputView::textFieldShouldReturn()
{
    // Logged before the test for blank text, so a Return without a query counts as well.
    DictStatistics::logBasicEventWithType(EventType::Action, "dict_keyboard_search");
    if (KLUtils::isEmpty(text()))
        return;
    resignFirstResponder();
    if (delegate)
        delegate->invokeQuery(text());
}

void IndexQueryInputView::reportChange()
{
    // The base against which the next proposed text is compared.
    acceptedText_ = text();
    if (delegate)
        delegate->textDidChange(text());
}
