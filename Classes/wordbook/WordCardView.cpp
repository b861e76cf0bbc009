#include "wordbook/WordCardView.h"

#include "kit/widgets/MeaningLines.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/lists/ScrollView.h"
#include "ui/view/Animation.h"
#include "ui/view/ScreenReader.h"

namespace {

constexpr double kInset = 20;
constexpr double kRuleTop = 112;
constexpr double kSpeaker = 24;
/// A lesson may have handed over a whole book as the meaning of a word.
constexpr int kMostLines = 100;
constexpr int kMostCharacters = 4000;
constexpr Timing kReveal{std::chrono::milliseconds(500)};

/// The voice speaks English only.
bool isPronounceable(const QString& word)
{
    static const QRegularExpression english(QRegularExpression::anchoredPattern("[A-Za-z0-9' -]+"));
    return word.contains(english);
}

QString inBrackets(const QString& phonetic)
{
    return phonetic.isEmpty() || phonetic.startsWith(u'[') ? phonetic : u'[' + phonetic + u']';
}

} // namespace

WordCardView::WordCardView(std::function<void()> onOpenWord, std::function<void()> onPronounce)
    : word_(add<Label>(QString(), Type::cardWord, Color::ink)),
      open_(add<Button>(Picture::named("dict_enter_icon"), "查看词典释义", std::move(onOpenWord))),
      pronounce_(add<Button>(Picture::named("dict_pronounce-_icon"), "发音", std::move(onPronounce))),
      phonetic_(add<Label>(QString(), Type::title)), rule_(add()), definitionArea_(add<ScrollView>()),
      definition_(definitionArea_->content()->add<Label>(QString(), Type::cardMeaning)),
      reveal_(add<Button>("显示释义", Button::Kind::Secondary, [this] { showIntp(); }))
{
    setBackdrop({.fill = Color::card, .radius = 2, .border = Color::waiting, .borderWidth = Metric::hairline()});
    word_->setNumberOfLines(2);
    word_->setAccessibleRole(QAccessible::Heading);
    open_->setContentAlignment(Qt::AlignRight);
    rule_->setBackgroundColor(Color::page);
    definitionArea_->bounces = false;
    definition_->setNumberOfLines(kMostLines);
    reveal_->setStyle(Type::row);
}

void WordCardView::setEntry(const WordEntry& entry, Definition definition)
{
    word_->setText(entry.word);
    pronounce_->setHidden(!isPronounceable(entry.word));
    phonetic_->setText(inBrackets(entry.phonetic()));
    meanings_ = entry.definition("\n").trimmed();
    if (meanings_.size() > kMostCharacters)
        meanings_ = meanings_.left(kMostCharacters) + u'…';
    definition_->setAccessibleName(meanings_);
    word_->setAccessibleName(definition == Definition::Shown ? entry.word + u'\n' + meanings_ : QString());
    definitionArea_->setContentOffset({});

    revealing_.renewLifetime();
    definitionArea_->setAlpha(1);
    definitionArea_->setHidden(definition != Definition::Shown);
    reveal_->setAlpha(1);
    reveal_->setHidden(definition != Definition::OnRequest);
    setNeedsLayout();
    if (isShowing())
        ScreenReader::moveTo(*word_);
}

bool WordCardView::showsDefinition() const
{
    return !definitionArea_->isHidden();
}

void WordCardView::showIntp()
{
    if (showsDefinition())
        return;
    definitionArea_->setAlpha(0);
    definitionArea_->setHidden(false);
    const auto crossFade = [this] {
        definitionArea_->setAlpha(1);
        reveal_->setAlpha(0);
    };
    Animation::run(revealing_, kReveal, crossFade, [this](bool) { reveal_->setHidden(true); });
    ScreenReader::moveTo(*definition_);
}

void WordCardView::layoutSubviews()
{
    const double inner = width() - 2 * kInset;
    const QRectF wordLine(kInset, kInset, inner, Type::cardWord.lineHeight);
    open_->setFrame(wordLine);
    // A long word or phrase is set smaller, on two lines, before it is cut.
    const QRectF wordRoom = wordLine.adjusted(0, -8, -kInset, 8);
    const bool fits = measureText(word_->text(), Type::cardWord).width() <= wordRoom.width();
    word_->setStyle(fits ? Type::cardWord : Type::title.bold().serif());
    word_->setFrame(wordRoom);

    const double phoneticTop = wordLine.bottom() + kInset;
    const double phoneticLeft = pronounce_->isHidden() ? kInset : kInset + kSpeaker + 10;
    pronounce_->setFrame(kInset, phoneticTop, kSpeaker, kSpeaker);
    phonetic_->setFrame(phoneticLeft, phoneticTop - 1, width() - kInset - phoneticLeft, kSpeaker);

    rule_->setFrame(0, kRuleTop, width(), 2);
    definitionArea_->setFrame(kInset, kRuleTop + kInset, inner, height() - kRuleTop - 2 * kInset);
    definition_->setText(brokenBetweenMeanings(meanings_, definition_->style(), inner));
    definition_->setFrame(0, 0, inner, definition_->heightForWidth(inner));
    definitionArea_->setContentSize(definition_->frame().size());
    reveal_->setFrame(kInset, kRuleTop + 30, inner, 40);
}
