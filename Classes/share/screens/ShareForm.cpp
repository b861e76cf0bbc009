/*
 * Lays out an editable text with an optional picture, a running count and a status line, and hands
 * the text to onSend. Each edit, return key or bar button ends in setSending() or send(), and both
 * rely on update() to recompute the count and whether send_ is enabled. sending_ is the shared
 * state: it locks the card, indents the note beside the spinner and keeps a second send from
 * starting. The caller ends a send with showNote(), showFailure() or by closing the form.
 */
#include "share/screens/ShareForm.h"

#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"
#include "ui/controls/TextView.h"

namespace {

/// What the address of a picture takes of the text.
constexpr qsizetype kImageTextLength = 25;
/// A limit that nobody will reach is not worth showing.
constexpr qsizetype kMostWorthCounting = 9999;
constexpr double kTextHeight = 204;
constexpr double kThumbnail = 64;
constexpr double kTextEdge = Metric::cardMargin + Metric::margin;

/// In two steps, since smoothing every pixel of a photo would hold up the slide.
QImage thumbnailOf(const QImage& picture)
{
    // At a scale of 2 this is 128 by 128 pixels: the fast pass shrinks the photo to cover 512 by
    // 512, and only that is smoothed down to cover 128 by 128.
    const QSize pixels = (QSizeF(kThumbnail, kThumbnail) * Metric::scale()).toSize();
    return picture.scaled(pixels * 4, Qt::KeepAspectRatioByExpanding)
        .scaled(pixels, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
}

} // namespace

ShareForm::ShareForm(Owner owner, const QString& title, QString text, QImage picture, TextLimit limit)
    : ShareScreen(owner, title), initialText_(std::move(text)), picture_(std::move(picture)), limit_(limit)
{
}

void ShareForm::viewDidLoad()
{
    ShareScreen::viewDidLoad();
    send_ = addBarAction("发送", [this] { send(); });

    card_ = view()->add();
    card_->setBackdrop({.fill = Color::card, .radius = Metric::cardRadius});
    text_ = card_->add<TextView>();
    text_->setAccessibleName("分享内容");
    text_->setPlaceholder("说点什么…");
    text_->setStyle(Type::meaning);
    text_->setInsets({Metric::margin, Metric::margin, Metric::margin, Metric::cardMargin});
    text_->setText(initialText_);
    // Assigned after setText(), so filling in the first text cannot reach setSending() before
    // ring_ and note_ exist. An edit also clears an old failure note.
    text_->onChanged = [this] { setSending(false); };
    text_->onReturn = [this] { send(); };
    if (!picture_.isNull()) {
        thumbnail_ = card_->add<ImageView>(thumbnailOf(picture_), ImageView::Mode::AspectFill);
        thumbnail_->setAccessibleName("分享的图片");
        thumbnail_->setCornerRadius(Metric::cardRadius);
    }
    counter_ = card_->add<Label>(QString(), Type::value);
    counter_->setAlignment(Qt::AlignRight);

    ring_ = view()->add<Spinner>();
    note_ = view()->add<Label>(QString(), Type::caption);
    note_->setNumberOfLines(4);
    note_->setAlignment(Qt::AlignTop);
    update();
}

void ShareForm::viewDidLayoutSubviews()
{
    const double width = view()->width() - 2 * Metric::cardMargin;
    const double footer = thumbnail_ ? kThumbnail : Type::value.lineHeight;
    card_->setFrame(Metric::cardMargin, Metric::cardMargin, width, kTextHeight + footer + Metric::margin);
    text_->setFrame(0, 0, width, kTextHeight);
    if (thumbnail_)
        thumbnail_->setFrame(Metric::margin, kTextHeight, kThumbnail, kThumbnail);
    counter_->setFrame(width / 2, kTextHeight + footer - Type::value.lineHeight, width / 2 - Metric::margin,
                       Type::value.lineHeight);

    const double top = card_->frame().bottom() + Metric::margin;
    // Depends on sending_, which is why setSending() asks for a new layout.
    const double indent = sending_ ? ring_->width() + Metric::cardMargin : 0;
    ring_->setCenter({kTextEdge + ring_->width() / 2, top + Type::caption.lineHeight / 2.0});
    note_->setFrame(kTextEdge + indent, top, view()->width() - 2 * kTextEdge - indent, 4 * Type::caption.lineHeight);
}

void ShareForm::viewDidAppear(bool animated)
{
    ShareScreen::viewDidAppear(animated);
    if (!sending_)
        text_->beginEditing();
}

qsizetype ShareForm::charactersLeft() const
{
    // Below zero when the text is too long: with a maximum of 140, a text of length 120 and a
    // picture, 140 - 120 - 25 gives -5, shown as 5 over.
    return limit_.maximum - limit_.getTextLength(text_->text()) - (picture_.isNull() ? 0 : kImageTextLength);
}

void ShareForm::update()
{
    const qsizetype left = charactersLeft();
    counter_->setText(left < 0 ? QString("超出 %1 字").arg(-left) : QString("还可输入 %1 字").arg(left));
    counter_->setTextColor(left < 0 ? Color::danger : Color::secondary);
    counter_->setHidden(left > kMostWorthCounting);
    send_->setEnabled(!sending_ && left >= 0 && !text_->text().trimmed().isEmpty());
}

void ShareForm::send()
{
    // The return key comes here without passing the button, so the button's state is the one test
    // for blank, overlong or already sending text.
    if (!send_->isEnabled())
        return;
    // Comes before onSend, which may report a failure at once; the other way round, the note would
    // be wiped. onSend has to be set by now, as calling an empty std::function throws.
    setSending(true);
    onSend(text_->text());
}

void ShareForm::setSending(bool sending)
{
    sending_ = sending;
    card_->userInteractionEnabled = !sending;
    note_->setText(sending ? "正在发送" : "");
    note_->setTextColor(Color::secondary);
    if (sending) {
        text_->endEditing();
        ring_->start({});
    } else {
        ring_->stop();
    }
    view()->setNeedsLayout();
    update();
}

void ShareForm::showNote(const QString& words)
{
    // First, because setSending() empties the note and resets its colour. showFailure() sets its
    // red afterwards for the same reason.
    setSending(false);
    note_->setText(words);
}

void ShareForm::showFailure(const QString& words)
{
    showNote(words);
    note_->setTextColor(Color::danger);
}
