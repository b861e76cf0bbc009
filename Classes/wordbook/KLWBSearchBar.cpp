/*
 * Puts a text field and a clear button side by side and passes the text on through
 * `onTextChanged`, which the owner must set before the first edit, since calling an empty
 * std::function throws.
 */
#include "wordbook/KLWBSearchBar.h"

#include "ui/controls/Button.h"
#include "ui/controls/TextField.h"

KLWBSearchBar::KLWBSearchBar() : field_(add<TextField>())
{
    constexpr double kFieldHeight = 48;
    constexpr double kClearLeft = 261;
    setFrame(0, 0, Metric::screenWidth, 51);
    setBackgroundColor(Color::card);

    field_->setFrame(Metric::margin, 0, kClearLeft - Metric::margin, kFieldHeight);
    field_->setStyle(Type::row);
    field_->setTextColor(Color::ink);
    field_->setPlaceholder("点此搜索单词本");
    field_->onChanged = [this] { onTextChanged(field_->text()); };
    field_->onReturn = [this] { endEditing(); };

    const Picture cross = Picture::named("dict_input_clear").resized({16, 16}).tinted(Color::prompt);
    add<Button>(cross, "清除", [this] { actionClear(); })->setFrame(kClearLeft, 0, Metric::touchTarget, kFieldHeight);
}

bool KLWBSearchBar::keyPressed(const QKeyEvent& key)
{
    return field_->takeSearchKey(key);
}

void KLWBSearchBar::actionClear()
{
    field_->setText({});
    // Reported here directly, so that the reset does not depend on `setText` calling `onChanged`.
    onTextChanged({});
    field_->beginEditing();
}
