/*
 * Builds a card with a tappable text area above a bar of three buttons, and keeps it in step with
 * the word given to setWord. That word is kept in currentWord_, which the tap handlers read when
 * they fire, so a later setWord needs no new handlers. The pictures of the lock and wordbook
 * buttons come from updateButtons alone, which relies on addButtons having run. Taps and their
 * outcomes go out through the delegate.
 */
#include "camera/OCRResultView.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/NotificationCenter.h"
#include "kit/widgets/MeaningLines.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr QSizeF kSize{275, 200};
constexpr double kTextHeight = kSize.height() - Metric::toolbar;
constexpr double kTextWidth = kSize.width() - 2 * Metric::margin;
constexpr TextStyle kMeanings = Type::meaning.withLineHeight(21);
constexpr int kMeaningLines = 3;

} // namespace

OCRResultView::OCRResultView(OCRResultViewDelegate& delegate) : delegate_(delegate)
{
    resize(kSize);
    addTexts();
    addButtons();
    reset();
    // Comes after addButtons because the handler uses the buttons; it asks the wordbook again
    // about the current word.
    NotificationCenter::observe(this, KLWordBook::kWordsRead, [this] { updateButtons(); });
}

void OCRResultView::addTexts()
{
    auto* card = add<Control>();
    card->setFrame(0, 0, width(), kTextHeight);
    card->setAccessibleName("详细释义");
    card->onTap = [this] { delegate_.queryWeb(currentWord_.word); };
    card->add<ImageView>(Picture::named("dict_camera_background"), ImageView::Mode::Stretch)->fillSuperview();

    labelWord_ = card->add<Label>(QString(), Type::cardWord, Color::white);
    labelWord_->setFrame(Metric::margin, 12, kTextWidth, 36);
    labelPhonetic_ = card->add<Label>(QString(), Type::value, Color::hint);
    labelPhonetic_->setFrame(Metric::margin, 48, kTextWidth, Type::value.lineHeight);

    auto* arrow = card->add<ImageView>(Picture::named("camera_arrows_enter03_normal"));
    arrow->setCenter({width() - Metric::margin, kTextHeight / 2});
    labelExplain_ = card->add<Label>(QString(), kMeanings, Color::white);
    labelExplain_->setNumberOfLines(kMeaningLines);
    labelExplain_->setAlignment(Qt::AlignTop);
}

void OCRResultView::addButtons()
{
    auto* bar = add<ImageView>(Picture::named("dict_camera_bottom_background"), ImageView::Mode::Stretch);
    bar->setFrame(0, kTextHeight, width(), Metric::toolbar);

    auto* btnSound = add<Button>(Picture::named("dict_camera_voice_icon"), "发音",
                                 [this] { delegate_.doPronounce(currentWord_.word); });
    // This button and the next start without picture or name: updateButtons supplies both, and
    // setWord calls it before the card is shown.
    btnLock_ = add<Button>(Picture(), QString(), [this] { actionLock(); });
    btnWordBook_ = add<Button>(Picture(), QString(), [this] { actionWordBook(); });
    // Each button takes a third of 275, about 91.7, and a slash stands where one ends and the next
    // begins, at about 91.7 and 183.3.
    double left = 0;
    for (Button* button : {btnSound, btnLock_, btnWordBook_}) {
        button->setFrame(left, kTextHeight, width() / 3, Metric::toolbar);
        if (left > 0) {
            auto* slash = bar->add<Label>("/", Type::row, Color::off);
            slash->sizeToFit();
            slash->setCenter({left, Metric::toolbar / 2});
        }
        left += width() / 3;
    }
}

void OCRResultView::setWord(const KLDictWord& word)
{
    currentWord_ = word;
    labelWord_->setText(word.word);
    labelPhonetic_->setText('[' + word.ukphone + ']');
    labelPhonetic_->setHidden(word.ukphone.isEmpty());
    // Without a phonetic the meanings move up by 20, into its place. Three lines of 21 make the
    // label 63 high, and its right edge stays one margin short of the arrow's centre.
    labelExplain_->setFrame(Metric::margin, word.ukphone.isEmpty() ? 56 : 76, kTextWidth - Metric::margin,
                            kMeaningLines * kMeanings.lineHeight);
    // The frame has to be set first, since the text is broken for the label's width.
    labelExplain_->setText(brokenBetweenMeanings(word.definitionLines().join('\n'), kMeanings, labelExplain_->width()));
    updateButtons();
    setHidden(false);
}

void OCRResultView::reset()
{
    // The delegate is not told, and the lock button keeps its old picture until the next
    // updateButtons, which setWord runs before it shows the card.
    isLocked_ = false;
    setHidden(true);
}

void OCRResultView::updateButtons()
{
    // Picture and name tell what a tap would do, not the present state: a locked card offers to
    // unlock.
    btnLock_->setPicture(Picture::named(isLocked_ ? "dict_camera_unlock_icon" : "dict_camera_lock_icon"));
    btnLock_->setAccessibleName(isLocked_ ? "解锁" : "锁定");
    const bool isInWordBook = KLWordBook::sharedInstance().hasWord(currentWord_.word);
    btnWordBook_->setPicture(Picture::named(isInWordBook ? "dict_camera_delete_icon" : "dict_camera_add_icon"));
    btnWordBook_->setAccessibleName(isInWordBook ? "从单词本删除" : "添加到单词本");
}

void OCRResultView::actionLock()
{
    isLocked_ = !isLocked_;
    isLocked_ ? delegate_.lockOCR() : delegate_.unlockOCR();
    updateButtons();
}

void OCRResultView::actionWordBook()
{
    // One change at a time: until the answer has cleared the flag, further taps do nothing, even
    // if the card has moved on to another word.
    if (std::exchange(changingWordBook_, true))
        return;
    KLWordBook& wordbook = KLWordBook::sharedInstance();
    // Decided once and captured, because hasWord may answer differently by the time done runs.
    const bool adding = !wordbook.hasWord(currentWord_.word);
    const auto done = [this, adding](bool saved) {
        changingWordBook_ = false;
        updateButtons();
        if (!saved)
            delegate_.changeOfWordBookFailed(adding);
        else if (adding)
            delegate_.addWordToWordBookSucess();
        else
            delegate_.deleteWordFromWordBookSucess();
    };
    if (adding)
        wordbook.addWord(this, currentWord_.word, currentWord_.ukphone, currentWord_.trs, done);
    else
        wordbook.delWord(this, currentWord_.word, done);
}
