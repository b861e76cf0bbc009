#include "result/SimpleDictResultCell.h"

#include "result/DictResultWebView.h"
#include "result/SoundButton.h"
#include "ui/Button.h"
#include "ui/ImageView.h"
#include "ui/Label.h"

namespace {

constexpr double textLeft = Metric::cardMargin + Metric::margin;
constexpr double textRight = Metric::screenWidth - Metric::cardMargin;
constexpr double wordWidth = Metric::screenWidth - 72;
constexpr double cardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double foldRowHeight = 48;
constexpr int mostWordLines = 6;
/// More than those lines can show; text is shaped before it is cut.
constexpr int longestWord = 400;

/// A word too long for one line, and a phrase too long for two, read better a size smaller than broken up.
TextStyle styleFor(const QString& word)
{
    const int lines = word.contains(' ') ? 2 : 1;
    for (const TextStyle style : {Type::headWord, Type::cardWord}) {
        if (TextBlock(word, style, wordWidth).lineCount() <= lines)
            return style;
    }
    return Type::title.bold().serif();
}

void showPhonetic(SoundButton* button, const QString& label, const QString& phonetic, const QString& speech)
{
    const QString signs = SimpleDictResultCell::barePhonetic(phonetic).left(longestWord);
    const bool speaks = !speech.trimmed().isEmpty();
    button->setHidden(signs.isEmpty() && !speaks);
    button->setText(signs.isEmpty() ? label : QString("%1 [%2]").arg(label, signs).trimmed());
    button->setSpeaks(speaks);
}

} // namespace

SimpleDictResultCell::SimpleDictResultCell()
{
    setBackgroundColor(Color::clear);
    View* content = contentView();
    wordbookMark_ = content->add<ImageView>(Picture::named("dict_result_in_note_true").resized({16, 16}));
    labelWord_ = content->add<Label>(QString(), Type::headWord, Color::ink);
    labelWord_->setNumberOfLines(mostWordLines);
    labelWord_->setAccessibleRole(QAccessible::Heading);
    btnAddToWordBook_ = content->add<Button>(Picture(), QString(), [this] { onWordbook(); });
    btnAddToWordBook_->setFrame(Metric::screenWidth - 56, 16, 56, 56);

    for (const Voice voice : {Voice::British, Voice::American, Voice::General})
        phonetics_[int(voice)] = content->add<SoundButton>("speaker_2_fill", [this, voice] { onAccent(voice); });
    globalPronounce_ = content->add<SoundButton>("globe", [this] { onGlobalPronounce(); });
    globalPronounce_->setText("全球发音");

    webview_ = content->add<DictResultWebView>(DictResultWebView::Form::Section);
    webview_->setAccessibleName("释义");
    webview_->setFrame(Metric::cardMargin, 0, cardWidth, 0);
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

QString SimpleDictResultCell::barePhonetic(const QString& phonetic)
{
    const qsizetype open = phonetic.indexOf('[');
    const qsizetype close = phonetic.lastIndexOf(']');
    return (open >= 0 && close > open ? phonetic.sliced(open + 1, close - open - 1) : phonetic).simplified();
}

void SimpleDictResultCell::setWord(const KLDictWord& word, bool hasGlobalPronounce)
{
    const QString text = word.word.left(longestWord).simplified();
    labelWord_->setText(text);
    labelWord_->setStyle(styleFor(text));
    showPhonetic(phonetics_[int(Voice::British)], "英", word.ukphone, word.ukspeech);
    showPhonetic(phonetics_[int(Voice::American)], "美", word.usphone, word.usspeech);
    SoundButton* general = phonetics_[int(Voice::General)];
    showPhonetic(general, {}, word.phone, word.speech);
    if (!phonetics_[int(Voice::British)]->isHidden() || !phonetics_[int(Voice::American)]->isHidden())
        general->setHidden(true);
    globalPronounce_->setHidden(!hasGlobalPronounce);
    placeHead();
    setNeedsLayout();
}

/// The sound buttons run on like words, as many to a line as fit.
void SimpleDictResultCell::placeHead()
{
    // The serif's descenders reach below its line.
    constexpr double overhang = 4;
    constexpr double wordTop = 24;
    const double wordHeight = labelWord_->heightForWidth(wordWidth);
    labelWord_->setFrame(textLeft, wordTop - overhang, wordWidth, wordHeight + 2 * overhang);
    headBottom_ = wordTop + wordHeight;
    QPointF place(textLeft, headBottom_ + 7);
    for (SoundButton* button : {phonetics_[0], phonetics_[1], phonetics_[2], globalPronounce_}) {
        if (button->isHidden())
            continue;
        const QSizeF size = button->sizeThatFits({textRight - textLeft, TextBlock::unlimited});
        if (place.x() > textLeft && place.x() + size.width() > textRight)
            place = {textLeft, headBottom_};
        button->setFrame({place, size});
        headBottom_ = std::max(headBottom_, button->frame().bottom());
        place.rx() += size.width() + 20;
    }
}

void SimpleDictResultCell::setWordbookMark(WordbookMark mark)
{
    const bool on = mark == WordbookMark::On;
    wordbookMark_->setHidden(!on);
    btnAddToWordBook_->setHidden(mark == WordbookMark::Unavailable);
    btnAddToWordBook_->setPicture(on ? Picture::icon("bookmark_fill", 24, Color::accent)
                                     : Picture::icon("bookmark", 24, Color::idle));
    btnAddToWordBook_->setAccessibleName(on ? "从单词本移除" : "加入单词本");
}

void SimpleDictResultCell::setShowsFoldButtons(bool shows)
{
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
    return headBottom_ + (card > 0 ? Metric::margin + card : 0);
}

double SimpleDictResultCell::rowHeight() const
{
    return cardBottom() + (btnFoldAll_->isHidden() ? Metric::cardMargin : foldRowHeight + 4);
}

void SimpleDictResultCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    webview_->setFrame(Metric::cardMargin, headBottom_ + Metric::margin, cardWidth, webview_->contentHeight());
    constexpr double foldButtonWidth = 120;
    btnFoldAll_->setFrame(width() / 2 - foldButtonWidth, cardBottom(), foldButtonWidth, foldRowHeight);
    btnUnFoldAll_->setFrame(width() / 2, cardBottom(), foldButtonWidth, foldRowHeight);
}
