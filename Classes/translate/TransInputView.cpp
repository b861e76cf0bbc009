#include "translate/TransInputView.h"

#include "clipboard/Clipboard.h"
#include "ui/controls/Button.h"
#include "ui/controls/TextView.h"
#include "ui/desktop/OnScreenKeyboard.h"
#include "ui/screens/EditMenu.h"
#include "ui/screens/Toast.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>

namespace {

constexpr double kMargin = 10;
constexpr double kCornerButton = 28;
constexpr double kBarButton = 64;
constexpr TextStyle kTyped = Type::input.withLineHeight(26);

Picture smallIcon(const QString& name, double size = Metric::barIcon)
{
    return Picture::named(name).resized({size, size});
}

qsizetype lineBreaksIn(const QString& text)
{
    return std::max(text.count('\n'), text.count('\r')) + text.count(QChar::LineSeparator) +
           text.count(QChar::ParagraphSeparator);
}

/// With its unit; empty when the text keeps within all limits.
QString limitPassedBy(const QString& text)
{
    if (text.size() > TransInputView::kLongestText)
        return QString("%1 字").arg(TransInputView::kLongestText);
    if (lineBreaksIn(text) > TransInputView::kMostLines)
        return QString("%1 行").arg(TransInputView::kMostLines);
    return {};
}

} // namespace

TransInputView::TransInputView()
    : box_(add<TextView>()),
      clear_(add<Button>(smallIcon("trans_close_icon", Metric::toolbarIcon).tinted(Color::off), "清除")),
      paste_(add<Button>(smallIcon("icon_paste"), "粘贴并翻译", [this] { pasteStr(); }))
{
    addHairline(Qt::BottomEdge, Color::pageSeparator);
    clear_->onTap = [this] {
        clearEdit();
        box_->beginEditing();
    };

    box_->setPlaceholder("在此输入要翻译的文本");
    box_->setStyle(kTyped);
    box_->setAccessoryView(makeActionBar());
    box_->onChanged = [this] { updateButtons(); };
    box_->onReturn = [this] { translate(); };
    box_->onBeginEditing = box_->onEndEditing = [this] { onEditingChanged(); };
    box_->onKey = [this](const QKeyEvent& key) {
        return key.matches(QKeySequence::Paste) && !admits(Clipboard::text());
    };
    box_->shouldChange = [this](const QString& text) { return admits(text); };

    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, [this] { clipboardChanged(); });
    if (!Clipboard::tellsOfEveryChange())
        connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, [this] { clipboardChanged(); });
    clipboardChanged();
}

View* TransInputView::makeActionBar()
{
    auto* bar = new View;
    bar->resize({Metric::screenWidth, Metric::inputBar});
    bar->setBackgroundColor(Color::page);
    bar->addHairline(Qt::TopEdge, Color::barSeparator);

    auto* clear = bar->add<Button>("清空", Button::Kind::Plain, [this] { clearEdit(); });
    clear->setTitleColor(Color::text);
    auto* hide = bar->add<Button>(smallIcon("icon_jp", Metric::tabIcon), "收起键盘", [this] { endEditing(); });
    OnScreenKeyboard::showOnlyWithIt(hide);
    auto* go = bar->add<Button>("翻译", Button::Kind::Plain, [this] { translate(); });
    go->setTitleColor(Color::accent);

    const double room = bar->width() - kBarButton;
    clear->setFrame(0, 0, kBarButton, bar->height());
    hide->setFrame(room / 2, 0, kBarButton, bar->height());
    go->setFrame(room, 0, kBarButton, bar->height());
    return bar;
}

bool TransInputView::setText(const QString& text)
{
    if (!admits(text))
        return false;
    box_->setText(text);
    updateButtons();
    return true;
}

bool TransInputView::admits(const QString& text) const
{
    const QString limit = limitPassedBy(text);
    if (!limit.isEmpty())
        Toast::show("文本太长，一次最多翻译 " + limit, Toast::kLasting, frameInWindow().center());
    return limit.isEmpty();
}

bool TransInputView::isEditing() const
{
    return box_->isEditing();
}

QString TransInputView::text() const
{
    return box_->text();
}

void TransInputView::takeKey(const QKeyEvent& key, bool replacesText)
{
    box_->beginEditing();
    if (replacesText)
        box_->selectAll();
    box_->takeKey(key);
}

void TransInputView::translate()
{
    // This also commits a word that is still being composed.
    endEditing();
    if (const QString text = box_->text(); !text.isEmpty())
        onTranslate(text);
}

void TransInputView::clearEdit()
{
    setText({});
    onCleared();
}

void TransInputView::pasteStr()
{
    if (!EditMenu::mayPaste())
        return;
    if (const QString text = Clipboard::text(); !text.isEmpty() && setText(text))
        translate();
}

void TransInputView::clipboardChanged()
{
    const QMimeData* held = Clipboard::content();
    hasTextToPaste_ = held && held->hasText();
    updateButtons();
}

void TransInputView::updateButtons()
{
    const bool empty = box_->text().isEmpty();
    clear_->setHidden(empty);
    paste_->setHidden(!empty || !hasTextToPaste_);
}

// The margins and the strip beside the button look like part of the box.
bool TransInputView::touchBegan(const Touch&)
{
    box_->beginEditing();
    return true;
}

void TransInputView::layoutSubviews()
{
    const QRectF corner(width() - Metric::margin - kCornerButton, height() - kMargin - kCornerButton - 1, kCornerButton,
                        kCornerButton);
    clear_->setFrame(corner);
    paste_->setFrame(corner);
    const double wholeLines = std::floor((corner.top() - kMargin) / kTyped.lineHeight) * kTyped.lineHeight;
    box_->setFrame(Metric::margin, kMargin, width() - 2 * Metric::margin, wholeLines);
}
