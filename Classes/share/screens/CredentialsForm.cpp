/*
 * Lays out a login form and hands its values to onSubmit once both fields are filled. The submit
 * button also records whether a login is under way: submit() disables it, and showFailure()
 * enables it again for another try.
 */
#include "share/screens/CredentialsForm.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/Switch.h"
#include "ui/controls/TextField.h"

CredentialsForm::CredentialsForm(Owner owner, const QString& title, QString caption, QString followTitle)
    : ShareScreen(owner, title), caption_(std::move(caption)), followTitle_(std::move(followTitle))
{
}

void CredentialsForm::viewDidLoad()
{
    ShareScreen::viewDidLoad();
    submit_ = addBarAction("登录", [this] { submit(); });
    card_ = view()->add();
    card_->setBackdrop({.fill = Color::card, .radius = Metric::cardRadius});
    // The card starts with no height and grows with each row, so the note below it can be placed
    // only after the last row.
    card_->setFrame(Metric::cardMargin, Metric::margin, view()->width() - 2 * Metric::cardMargin, 0);

    username_ = addField("用户名");
    // The password field does not exist yet; the pointer is read only when Return is pressed.
    username_->onReturn = [this] { password_->beginEditing(); };
    password_ = addField("密码");
    password_->setSecure(true);
    password_->onReturn = [this] { submit(); };
    if (!followTitle_.isEmpty()) {
        View* row = addRow();
        follow_ = row->add<Switch>(true);
        follow_->setAccessibleName(followTitle_);
        // The switch ends one margin before the row's edge. In a row of 300 with a margin of 16, a
        // switch 50 wide has its centre at 259 and covers 234 to 284; the label runs from 16 to
        // 218, one margin short of it.
        follow_->setCenter({row->width() - Metric::margin - follow_->width() / 2, Metric::row / 2});
        row->add<Label>(followTitle_)->setFrame(Metric::margin, 0, follow_->x() - 2 * Metric::margin, Metric::row);
    }

    note_ = view()->add<Label>(caption_, Type::caption, Color::title);
    note_->setNumberOfLines(4);
    note_->setAlignment(Qt::AlignTop);
    note_->setFrame(card_->x() + Metric::margin, card_->frame().bottom() + Metric::cardMargin,
                    card_->width() - 2 * Metric::margin, 4 * Type::caption.lineHeight);
}

View* CredentialsForm::addRow()
{
    View* row = card_->add();
    // A new row starts where the card ends, and the card then grows to include it: rows of 44
    // would start at 0, 44 and 88 in a card of 132. The first has no line above it.
    row->setFrame(0, card_->height(), card_->width(), Metric::row);
    if (row->y() > 0)
        row->addHairline(Qt::TopEdge, Color::separator, Metric::margin);
    card_->resize({card_->width(), row->frame().bottom()});
    return row;
}

TextField* CredentialsForm::addField(const QString& name)
{
    auto* field = addRow()->add<TextField>();
    field->fillSuperview();
    field->setPlaceholder(name);
    field->setAccessibleName(name);
    field->setInsets({Metric::margin, 0, Metric::margin, 0});
    return field;
}

void CredentialsForm::viewDidAppear(bool animated)
{
    ShareScreen::viewDidAppear(animated);
    username_->beginEditing();
}

void CredentialsForm::submit()
{
    // The first empty field gets the cursor, and the button stays enabled.
    if (username_->text().isEmpty() || password_->text().isEmpty())
        return (username_->text().isEmpty() ? username_ : password_)->beginEditing();
    // Return in the password field also leads here, past the disabled button, so this check is
    // what stops a second submission.
    if (!submit_->isEnabled() || !owner.alive())
        return;
    // The button is disabled before the call, so that a handler which calls showFailure() at once
    // leaves it enabled. Without a follow title there is no switch, and followMe is false.
    submit_->setEnabled(false);
    onSubmit({username_->text(), password_->text(), follow_ && follow_->isOn()});
}

void CredentialsForm::showFailure(const QString& words)
{
    submit_->setEnabled(true);
    note_->setText(words);
    note_->setTextColor(Color::danger);
}
