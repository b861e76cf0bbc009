/*
 * Builds a popup from a dictionary entry, or from the lack of one: the word, buttons to hear it,
 * its meaning, and a button that adds it to the word book. The constructor makes the speech
 * buttons first, since their widths decide the popup's width, and then lays everything out from
 * top to bottom with a running y. The popup gets its final size there, so placeBeside can be
 * called once it has a superview. The entry does not change afterwards, and the button actions
 * read it when pressed.
 */
#include "reader/screen/DictionaryPopup.h"

#include "KLWordBookManager/KLWordBook.h"
#include "kit/widgets/MeaningLines.h"
#include "lookup/KLDictQuerier.h"
#include "lookup/Phonetic.h"
#include "pronounce/KLSoundView.h"
#include "readerchrome/skin/SkinPalette.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Toast.h"

namespace {

constexpr double kNarrowest = 240;
constexpr double kWidest = 300;
constexpr double kScreenMargin = 10;
constexpr double kPadding = Metric::margin;
constexpr double kSpeechRow = 28;
constexpr double kSpeechGap = 12;
constexpr double kButtonRow = 40;
constexpr int kMostLines = 6;

} // namespace

DictionaryPopup::DictionaryPopup(std::optional<KLDictWord> word) : def_(std::move(word))
{
    const SkinPalette palette;
    setBackdrop({.fill = palette.bar,
                 .radius = Metric::cardRadius,
                 .border = palette.line,
                 .borderWidth = Metric::hairline(),
                 .shadow = Shadows::alert});
    setAccessibleRole(QAccessible::Dialog);
    setAccessibleName("词典释义");

    const QList<Button*> speech = addSpeechButtons();
    // Starting one gap below zero leaves gaps only between buttons: widths 90 and 80 give -12 +
    // 102 + 92 = 182. With no buttons the sum is negative, and the clamp makes the popup 240 wide.
    double speechWidth = -kSpeechGap;
    for (const Button* button : speech)
        speechWidth += button->width() + kSpeechGap;
    const double whole = std::clamp(speechWidth + 2 * kPadding, kNarrowest, kWidest);
    const double inner = whole - 2 * kPadding;

    double y = 12;
    if (def_) {
        add<Label>(def_->word, Type::title.bold().serif(), palette.icon)->setFrame(kPadding, y, inner, 28);
        y += 28;
    }
    double x = kPadding;
    for (Button* button : speech) {
        // The first test keeps a button at the start of a row from wrapping, which would leave an
        // empty row above it. A button wider than the row is narrowed to fit instead.
        if (x > kPadding && x + button->width() > kPadding + inner) {
            x = kPadding;
            y += kSpeechRow;
        }
        button->setFrame(x, y, std::min(button->width(), inner), kSpeechRow);
        x += button->width() + kSpeechGap;
    }
    y += speech.isEmpty() ? 0 : kSpeechRow + 2;

    const QString meanings = def_ ? def_->definitionLines().join('\n') : "本地释义无结果！";
    auto* meaning = add<Label>(brokenBetweenMeanings(meanings, Type::value, inner), Type::value,
                               def_ ? palette.icon : palette.idle);
    // The limit is set before the height is asked for, so that the label can take it into account.
    meaning->setNumberOfLines(kMostLines);
    meaning->setFrame(kPadding, y, inner, meaning->heightForWidth(inner));
    y = meaning->frame().bottom() + 12;

    addWordBookButton()->setFrame(0, y, whole, kButtonRow);
    resize({whole, y + kButtonRow});
}

QList<Button*> DictionaryPopup::addSpeechButtons()
{
    QList<Button*> buttons;
    const auto addOne = [&](const QString& key, const QString& name, const QString& phonetic, auto accent) {
        // An entry without this speech key gets no button, even if it has a phonetic.
        if (key.isEmpty())
            return;
        // With the phonetic kæt the title reads 英[kæt]; without one it is just 英. The accent is
        // looked up only when the button is pressed.
        auto* button = add<Button>(name + (phonetic.isEmpty() ? "" : '[' + phonetic + ']'), Button::Kind::Plain,
                                   [this, accent] { KLSoundView::pronounce(this, accent()); });
        button->setPicture(Picture::named("dict_pronounce-_icon").resized({16, 16}));
        button->setPicturePlace(Button::PicturePlace::Before, 4);
        button->setStyle(Type::detail);
        button->setTitleColor(SkinPalette().idle);
        button->setContentInsets({});
        button->setContentAlignment(Qt::AlignLeft);
        // Sizing comes after the picture, style and insets, which all affect it; the constructor
        // relies on the resulting width.
        button->sizeToFit();
        buttons.append(button);
    };
    if (!def_)
        return buttons;
    const KLDictQuerier* querier = &KLDictQuerier::sharedInstance();
    addOne(def_->ukspeech, "英", def_->ukphone, [=, this] { return querier->getUkAccentOfWord(def_->word); });
    addOne(def_->usspeech, "美", def_->usphone, [=, this] { return querier->getUsAccentOfWord(def_->word); });
    // The general pronunciation stands in only when neither the British nor the American one made
    // a button. It has no name before its phonetic, and it is looked up by the speech key, not by
    // the word.
    if (buttons.isEmpty() && !def_->phone.isEmpty())
        addOne(def_->speech, {}, def_->phone, [=, this] { return Accent(querier->getAccentOfWord(def_->speech)); });
    return buttons;
}

Button* DictionaryPopup::addWordBookButton()
{
    const SkinPalette palette;
    wordBookButton_ = add<Button>("添加到单词本", Button::Kind::Plain, [this] { actionWBButtonPressed(); });
    wordBookButton_->setStyle(Type::value);
    wordBookButton_->setTitleColor(palette.accent);
    wordBookButton_->setTitleColor(palette.disabled, Button::State::Disabled);
    const Picture icon = Picture::named("dict_result_add_wordsbook_icon").resized({16, 16});
    wordBookButton_->setPicture(icon.tinted(palette.accent));
    wordBookButton_->setPicture(icon.tinted(palette.disabled), Button::State::Disabled);
    wordBookButton_->addHairline(Qt::TopEdge, palette.line);
    // Without an entry the button stays disabled, which is what lets actionWBButtonPressed use
    // def_ unchecked.
    wordBookButton_->setEnabled(def_.has_value());
    if (def_ && KLWordBook::sharedInstance().hasWord(def_->word))
        showSaved();
    return wordBookButton_;
}

void DictionaryPopup::actionWBButtonPressed()
{
    // The button changes only when the word book reports success. After a failure it stays
    // enabled, so the reader can press it again.
    KLWordBook::sharedInstance().addWord(this, def_->word, Phonetic::forWordBook(*def_), def_->trs, [this](bool saved) {
        saved ? showSaved() : Toast::show("单词没能保存，请检查存储空间", Toast::kLasting);
    });
}

void DictionaryPopup::showSaved()
{
    const QColor color = SkinPalette().idle;
    // Only the look of the disabled state is replaced, so it shows once the button is disabled
    // below. Called from addWordBookButton, this must follow the setting of the ordinary disabled
    // look, or that would overwrite it.
    wordBookButton_->setTitle("已在单词本中", Button::State::Disabled);
    wordBookButton_->setTitleColor(color, Button::State::Disabled);
    wordBookButton_->setPicture(Picture::icon("bookmark_fill", 16, color), Button::State::Disabled);
    wordBookButton_->setEnabled(false);
}

void DictionaryPopup::placeBeside(const QRectF& selection)
{
    const QRectF room = superview()->bounds() - QMarginsF(1, 1, 1, 1) * kScreenMargin;
    const double below = selection.bottom() + kScreenMargin;
    // In a superview 568 high the room ends at 558. For a selection from 400 to 420, a popup 120
    // high ends at 550 and goes below; one 140 high would end at 570, so it goes above, at 250.
    const double top = below + height() <= room.bottom() ? below : selection.top() - kScreenMargin - height();
    // The clamp needs room at least as wide as the popup; the widest, 300, needs a superview of
    // 320. A popup too tall for either side keeps its top edge in view.
    setOrigin({std::round(std::clamp(selection.center().x() - width() / 2, room.left(), room.right() - width())),
               std::round(std::max(top, room.top()))});
}
