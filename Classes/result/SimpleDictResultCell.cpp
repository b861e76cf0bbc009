/*
 * Builds the first row of a result and works out its height. setWord fills the head and has
 * placeHead compute headBottom_, the lower edge of the word and its sound buttons. cardBottom adds
 * the web view's content height to that, and both rowHeight and layoutSubviews start from it, so
 * the height reported and the places of the views agree. Taps go out through the public callbacks,
 * which the owner must set before the row can be tapped.
 */
#include "result/SimpleDictResultCell.h"

#include "lookup/Phonetic.h"
#include "result/DictResultWebView.h"
#include "result/SoundButton.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kTextLeft = Metric::cardMargin + Metric::margin;
constexpr double kTextRight = Metric::screenWidth - kTextLeft;
constexpr double kWordWidth = Metric::screenWidth - 72;
constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kFoldRowHeight = 48;
constexpr int kMostWordLines = 6;
/// More than those lines can show; text is shaped before it is cut.
constexpr int kLongestWord = 400;

/// A word too long for one line, and a phrase too long for two, read better a size smaller than broken up.
TextStyle styleFor(const QString& word)
{
    // A text without a space may take one line, one with a space two. The first style that keeps
    // to this wins; the fallback below is not measured, so it may still wrap further.
    const int lines = word.contains(' ') ? 2 : 1;
    for (const TextStyle style : {Type::headWord, Type::cardWord}) {
        if (TextBlock(word, style, kWordWidth).lineCount() <= lines)
            return style;
    }
    return Type::title.bold().serif();
}

void showPhonetic(SoundButton* button, const QString& label, const QString& phonetic, const QString& speech)
{
    const QString signs = Phonetic::bare(phonetic).left(kLongestWord);
    const bool speaks = !speech.trimmed().isEmpty();
    // Signs without a sound still show, as plain text, and a sound without signs still gets a
    // button.
    button->setHidden(signs.isEmpty() && !speaks);
    // With the label "英", signs "x" give "英 [x]", and no signs give "英式发音". An empty label gives
    // "[x]", trimmed of its leading space, or no text at all, for which SoundButton has its own
    // spoken name.
    const QString withoutSigns = label.isEmpty() ? label : label + "式发音";
    button->setText(signs.isEmpty() ? withoutSigns : QString("%1 [%2]").arg(label, signs).trimmed());
    button->setSpeaks(speaks);
}

} // namespace

SimpleDictResultCell::SimpleDictResultCell()
{
    setBackgroundColor(Color::clear);
    View* content = contentView();
    wordbookMark_ = content->add<ImageView>(Picture::named("dict_result_in_note_true").resized({16, 16}));
    labelWord_ = content->add<Label>(QString(), Type::headWord, Color::ink);
    labelWord_->setNumberOfLines(kMostWordLines);
    labelWord_->setAccessibleRole(QAccessible::Heading);
    btnAddToWordBook_ = content->add<Button>(Picture(), QString(), [this] { onWordbook(); });
    btnAddToWordBook_->setFrame(Metric::screenWidth - 56, 16, 56, 56);

    // The numeric value of Voice is the index here and in setWord, so a new voice needs a larger
    // array and a place in placeHead's list.
    for (const Voice voice : {Voice::British, Voice::American, Voice::General})
        phonetics_[int(voice)] = content->add<SoundButton>("speaker_2_fill", [this, voice] { onAccent(voice); });
    globalPronounce_ = content->add<SoundButton>("globe", [this] { onGlobalPronounce(); });
    globalPronounce_->setText("全球发音");

    webview_ = content->add<DictResultWebView>(DictResultWebView::Form::Section);
    webview_->setAccessibleName("释义");
    // The height stays 0 until layoutSubviews gives the card that of its content.
    webview_->setFrame(Metric::cardMargin, 0, kCardWidth, 0);
    webview_->setCornerRadius(Metric::cardRadius);
    btnFoldAll_ = addFoldButton("全部折叠", "chevron_up", true);
    btnUnFoldAll_ = addFoldButton("全部展开", "chevron_down", false);
}

Button* SimpleDictResultCell::addFoldButton(const QString& title, const QString& icon, bool folds)
{
    auto* button = contentView()->add<Button>(title, Button::Kind::Plain, [this, folds] { onFoldAll(folds); });
    button->setStyle(Type::meaning);
    button->setTitleColor(Color::ink);
    button->setPicture(Picture::icon(icon, 12, Color::idle));
    return button;
}

void SimpleDictResultCell::setWord(const KLDictWord& word, bool hasGlobalPronounce)
{
    const QString text = word.word.left(kLongestWord).simplified();
    labelWord_->setText(text);
    labelWord_->setStyle(styleFor(text));
    showPhonetic(phonetics_[int(Voice::British)], "英", word.ukphone, word.ukspeech);
    showPhonetic(phonetics_[int(Voice::American)], "美", word.usphone, word.usspeech);
    SoundButton* general = phonetics_[int(Voice::General)];
    showPhonetic(general, {}, word.phone, word.speech);
    // The general pronunciation shows only if neither regional one does. This has to follow the
    // three calls above, since they set what isHidden answers.
    if (!phonetics_[int(Voice::British)]->isHidden() || !phonetics_[int(Voice::American)]->isHidden())
        general->setHidden(true);
    globalPronounce_->setHidden(!hasGlobalPronounce);
    // rowHeight reads headBottom_, so it is brought up to date at once and does not wait for the
    // next layout.
    placeHead();
    setNeedsLayout();
}

/// The sound buttons run on like words, as many to a line as fit.
void SimpleDictResultCell::placeHead()
{
    // The serif's descenders reach below its line.
    constexpr double kOverhang = 4;
    constexpr double kWordTop = 24;
    const double wordHeight = labelWord_->heightForWidth(kWordWidth);
    // The label gets 4 more above and below, but headBottom_ leaves that out, so the buttons do
    // not move down for it. A word 30 high gets a frame from 20 to 58, while headBottom_ is 54 and
    // the buttons start at 61.
    labelWord_->setFrame(kTextLeft, kWordTop - kOverhang, kWordWidth, wordHeight + 2 * kOverhang);
    headBottom_ = kWordTop + wordHeight;
    QPointF place(kTextLeft, headBottom_ + 7);
    for (SoundButton* button : {phonetics_[0], phonetics_[1], phonetics_[2], globalPronounce_}) {
        if (button->isHidden())
            continue;
        const QSizeF size = button->sizeThatFits({kTextRight - kTextLeft, TextBlock::kUnlimited});
        // The first button on a line stays there even if it is too wide, or it would leave an
        // empty line behind. With 300 of room, a button 140 wide puts the next at 154, so one 150
        // wide would end at 304 and wraps. The new line starts at the lowest bottom so far, as a
        // button can be several lines high.
        if (place.x() > kTextLeft && place.x() + size.width() > kTextRight)
            place = {kTextLeft, headBottom_};
        button->setFrame({place, size});
        headBottom_ = std::max(headBottom_, button->frame().bottom());
        place.rx() += size.width() + 14;
    }
}

void SimpleDictResultCell::setWordbookMark(WordbookMark mark)
{
    const bool on = mark == WordbookMark::On;
    wordbookMark_->setHidden(!on);
    // Off keeps the button, so that the word can be added; Unavailable hides both the button and
    // the small mark.
    btnAddToWordBook_->setHidden(mark == WordbookMark::Unavailable);
    btnAddToWordBook_->setPicture(on ? Picture::icon("bookmark_fill", 24, Color::accent)
                                     : Picture::icon("bookmark", 24, Color::idle));
    btnAddToWordBook_->setAccessibleName(on ? "从单词本移除" : "加入单词本");
}

void SimpleDictResultCell::setShowsFoldButtons(bool shows)
{
    // rowHeight depends on this state, so it has to be asked again after a change.
    btnFoldAll_->setHidden(!shows);
    btnUnFoldAll_->setHidden(!shows);
}

void SimpleDictResultCell::setFoldButtonsEnabled(bool canFold, bool canUnfold)
{
    btnFoldAll_->setEnabled(canFold);
    btnUnFoldAll_->setEnabled(canUnfold);
}

double SimpleDictResultCell::cardBottom() const
{
    const double card = webview_->contentHeight();
    // A card without content adds no margin either, so the row then ends right below the head.
    return headBottom_ + (card > 0 ? Metric::margin + card : 0);
}

double SimpleDictResultCell::rowHeight() const
{
    // Only the first button is asked, because setShowsFoldButtons hides and shows the two
    // together.
    return cardBottom() + (btnFoldAll_->isHidden() ? Metric::cardMargin : kFoldRowHeight + 4);
}

void SimpleDictResultCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    webview_->setFrame(Metric::cardMargin, headBottom_ + Metric::margin, kCardWidth, webview_->contentHeight());
    constexpr double kFoldButtonWidth = 120;
    // The two buttons meet in the middle: in a row 320 wide they span 40 to 160 and 160 to 280.
    btnFoldAll_->setFrame(width() / 2 - kFoldButtonWidth, cardBottom(), kFoldButtonWidth, kFoldRowHeight);
    btnUnFoldAll_->setFrame(width() / 2, cardBottom(), kFoldButtonWidth, kFoldRowHeight);
}
