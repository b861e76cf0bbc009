#include "ui/screens/Alert.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"

namespace {

constexpr double kAlertWidth = 272;
constexpr double kPadding = 22;
constexpr double kSheetRow = 48;
constexpr int kMostLines = 14;

double addText(View* panel, const QString& text, TextStyle style, QColor color, double top)
{
    auto* label = panel->add<Label>(text, style, color);
    const double width = panel->width() - 2 * Metric::margin;
    label->setNumberOfLines(kMostLines);
    label->setAlignment(Qt::AlignHCenter);
    label->setFrame(Metric::margin, top, width, label->heightForWidth(width));
    return label->frame().bottom();
}

QColor colorOf(Choice::Role role)
{
    return role == Choice::Role::Default       ? Color::accent
           : role == Choice::Role::Destructive ? Color::danger
                                               : Color::text;
}

} // namespace

Alert* Alert::show(Owner owner, const QString& title, const QString& message, QList<Choice> choices)
{
    if (choices.isEmpty())
        choices.append({"确定", Choice::Role::Default});
    auto* alert = new Alert(owner, std::move(choices), false);
    alert->buildAlert(title, message);
    alert->setAccessibleName(QStringList{title, message}.join(' ').trimmed());
    alert->open();
    return alert;
}

Alert* Alert::showSheet(Owner owner, const QString& title, QList<Choice> choices)
{
    auto* sheet = new Alert(owner, std::move(choices), true);
    sheet->buildSheet(title);
    sheet->setAccessibleName(title);
    sheet->open();
    return sheet;
}

Alert::Alert(Owner owner, QList<Choice> choices, bool isSheet)
    : owner_(owner), choices_(std::move(choices)), isSheet_(isSheet), veil_(add()), panel_(add())
{
    isModal = true;
    setAccessibleRole(QAccessible::Dialog);
    Window::shared()->layer(Window::Layer::Alerts)->addSubview(this);
    fillSuperview();
    veil_->fillSuperview();
    veil_->setBackgroundColor(Color::veil);
}

Alert::~Alert()
{
    owner_.forget(hook_);
}

void Alert::buildAlert(const QString& title, const QString& message)
{
    panel_->setBackdrop({.fill = Color::card, .radius = Metric::buttonRadius, .shadow = Shadows::alert});
    panel_->resize({kAlertWidth, 0});
    double top = kPadding;
    if (!title.isEmpty())
        top = addText(panel_, title, Type::row.bold(), Color::ink, top) + (message.isEmpty() ? 0 : 6);
    if (!message.isEmpty())
        top = addText(panel_, message, title.isEmpty() ? Type::meaning : Type::value,
                      title.isEmpty() ? Color::ink : Color::quiet, top);
    top += kPadding - 4;

    const bool sideBySide = choices_.size() == 2;
    for (qsizetype index = 0; index < choices_.size(); ++index) {
        const bool last = index == choices_.size() - 1;
        const QRectF frame = sideBySide ? QRectF(index * kAlertWidth / 2, top, kAlertWidth / 2, Metric::row)
                                        : QRectF(0, top + index * Metric::row, kAlertWidth, Metric::row);
        View* button = addChoiceButton(panel_, choices_[index], frame);
        button->setCornerRadius(Metric::buttonRadius, sideBySide ? (last ? BottomRightCorner : BottomLeftCorner)
                                                                 : (last ? BottomCorners : 0));
        if (sideBySide && last)
            button->addHairline(Qt::LeftEdge);
        panel_->resize({kAlertWidth, frame.bottom()});
    }
    panel_->setCenter(bounds().center());
}

void Alert::buildSheet(const QString& title)
{
    panel_->setBackgroundColor(Color::page);
    panel_->resize({width(), 0});
    double top = 0;
    if (!title.isEmpty()) {
        View* head = panel_->add();
        head->setBackgroundColor(Color::card);
        head->resize({width(), 0});
        top = addText(head, title, Type::caption, Color::quiet, Metric::margin) + Metric::margin;
        head->resize({width(), top});
    }
    std::stable_partition(choices_.begin(), choices_.end(),
                          [](const Choice& c) { return c.role != Choice::Role::Cancel; });
    for (const Choice& choice : choices_) {
        top += choice.role == Choice::Role::Cancel ? Metric::cardMargin : 0;
        top = addChoiceButton(panel_, choice, {0, top, width(), kSheetRow})->frame().bottom();
    }
    panel_->setFrame(0, height(), width(), top);
}

View* Alert::addChoiceButton(View* parent, const Choice& choice, const QRectF& frame)
{
    auto* button = parent->add<Button>(choice.title, Button::Kind::Plain, [this, choice] { choose(choice); });
    button->setFrame(frame);
    button->setTitleColor(colorOf(choice.role));
    button->setFill(Color::card);
    if (!isSheet_ || choice.role != Choice::Role::Cancel)
        button->addHairline(Qt::TopEdge);
    return button;
}

void Alert::open()
{
    Window::shared()->cancelTouch();
    veil_->setAlpha(0);
    if (!isSheet_) {
        panel_->setAlpha(0);
        panel_->setZoom(1.06);
    }
    Animation::run(this, Motion::arrive, [this] {
        veil_->setAlpha(1);
        panel_->setAlpha(1);
        panel_->setZoom(1);
        if (isSheet_)
            panel_->setOrigin({0, height() - panel_->height()});
    });
    hook_ = owner_.whenEnded([this] { dismiss(); });
}

void Alert::dismiss()
{
    if (std::exchange(closing_, true))
        return;
    // While it fades it is no alert any more: keys and touches belong to the screen again.
    endEditing();
    userInteractionEnabled = false;
    if (Window* window = Window::shared())
        window->layer(Window::Layer::Toasts)->insertSubviewAtBack(this);
    Animation::run(
        this, Motion::leave,
        [this] {
            veil_->setAlpha(0);
            if (isSheet_)
                panel_->setOrigin({0, height()});
            else
                panel_->setAlpha(0);
        },
        [this](bool) { dispose(); });
}

void Alert::choose(Choice choice)
{
    if (closing_)
        return;
    dismiss();
    if (choice.action && owner_.alive())
        choice.action();
}

bool Alert::chooseRole(Choice::Role role)
{
    const auto found = choices_.size() == 1 ? choices_.begin() : std::ranges::find(choices_, role, &Choice::role);
    if (found != choices_.end())
        choose(*found);
    return found != choices_.end();
}

bool Alert::touchBegan(const Touch& touch)
{
    if (isSheet_ && touch.view == veil_ && (choices_.size() == 1 || !chooseRole(Choice::Role::Cancel)))
        dismiss();
    return true;
}

bool Alert::keyPressed(const QKeyEvent& key)
{
    if (key.key() == Qt::Key_Escape)
        return chooseRole(Choice::Role::Cancel);
    return (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && chooseRole(Choice::Role::Default);
}
