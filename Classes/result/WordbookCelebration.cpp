/*
 * Plays a short sequence over the window once a word is saved. show replaces a running sequence
 * and starts fly, whose end calls land; land then either shows a toast and disposes of the view,
 * or turns the same view into the tip. The stored flag notFirstAddWord picks between the two. The
 * view can also end early, by a key, by its owner ending or by the next call of show.
 */
#include "result/WordbookCelebration.h"

#include "core/Setting.h"
#include "kit/Routes.h"
#include "settings/Servers.h"
#include "ui/controls/Control.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/screens/Toast.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"

#include <QKeyEvent>

using namespace std::chrono_literals;

namespace {

const Setting<bool> notFirstAddWord{"notFirstAddWord"};

// The view now on screen. QPointer turns null when that view is deleted, so no one has to reset
// it.
QPointer<WordbookCelebration> showing;

Label* addCentredText(View* panel, const QString& text, TextStyle style, QColor color, double top)
{
    auto* label = panel->add<Label>(text, style, color);
    label->setNumberOfLines(0);
    label->setAlignment(Qt::AlignHCenter);
    label->setFrame(0, top, panel->width(), label->heightForWidth(panel->width()));
    return label;
}

} // namespace

void WordbookCelebration::show(Owner owner, const QString& word)
{
    if (!owner.alive())
        return;
    if (showing)
        showing->dispose();
    // The order matters: the view needs a superview before it can fill it, and fly reads the width
    // and height that this gives.
    showing = new WordbookCelebration(owner);
    Window::shared()->layer(Window::Layer::Overlay)->addSubview(showing);
    showing->fillSuperview();
    showing->fly(word);
}

// The view disposes of itself when its owner ends. The destructor takes the hook back, so that the
// owner does not call a view that is gone.
WordbookCelebration::WordbookCelebration(Owner owner) : owner_(owner), hook_(owner.whenEnded([this] { dispose(); }))
{
    // During the flight, touches are left to what lies below; showSyncWordBookView turns them on
    // for the tip.
    userInteractionEnabled = false;
    isModal = false;
}

WordbookCelebration::~WordbookCelebration()
{
    owner_.forget(hook_);
}

// Nobody has asked for the tip, so it gives way to any key and swallows no letter of the next word.
bool WordbookCelebration::keyPressed(const QKeyEvent& key)
{
    dismiss();
    // Only Escape counts as used up here; other keys close the view and still reach the text
    // field.
    return key.key() == Qt::Key_Escape;
}

void WordbookCelebration::fly(const QString& word)
{
    auto* label = add<Label>(word.left(40).simplified(), Type::value, Color::white);
    // Room for the text plus 15 at each side and 5 above and below, but at most half the window's
    // width.
    const QSizeF size = (measureText(label->text(), Type::value) + QSizeF(30, 10)).boundedTo({width() / 2, height()});
    label->setAlignment(Qt::AlignHCenter);
    label->setBackgroundColor(Color::dark);
    label->setCornerRadius(size.height() / 2);
    label->setFrame({QPointF(width() - Metric::cardMargin - size.width(), 128), size});
    Animation::run(
        this, {500ms, QEasingCurve::OutCubic}, [=, this] { label->setCenter({width() / 2, height() - 80}); },
        [=, this](bool) { land(label); });
}

void WordbookCelebration::land(View* label)
{
    Animation::run(
        this, {300ms, QEasingCurve::OutCubic, 200ms},
        [=, this] {
            label->setCenter({width() / 2, height() - 30});
            label->setZoom(0.5);
            label->setAlpha(0.3);
        },
        [=, this](bool) {
            label->dispose();
            // The first time, the view stays alive to carry the tip, so neither the toast nor
            // dispose is reached.
            if (!notFirstAddWord())
                return showSyncWordBookView();
            Toast::show("已添加到单词本");
            dispose();
        });
}

void WordbookCelebration::showSyncWordBookView()
{
    // Set before the tip appears, so that it does not come again even if it is closed at once.
    notFirstAddWord.set(true);
    userInteractionEnabled = true;
    setBackgroundColor(Color::veil);

    auto* panel = add<Control>();
    panel->resize({244, 222});
    panel->setCenter(bounds().center());
    panel->setBackgroundColor(Color::card);
    panel->setCornerRadius(Metric::buttonRadius);
    panel->setShadow(Shadows::alert);
    panel->setAccessibleName("前往单词本");
    panel->onTap = [this] {
        // The view goes first, and nothing after this uses its members.
        dispose();
        if (routes().openWordBook)
            routes().openWordBook();
    };
    addCentredText(panel, "添加至单词本成功!", Type::row.bold(), Color::ink, 24);
    const bool canSync = Servers::isConfigured();
    const Picture picture = canSync ? Picture::named("icon_sync_tip") : Picture::icon("bookmark", 72, Color::softBlue);
    panel->add<ImageView>(picture.resized({72, 72}))->setCenter({panel->width() / 2, 100});
    addCentredText(panel, canSync ? "现在可以去单词本\n同步您的单词到云端哦!" : "现在可以去单词本\n把它加入复习计划哦!",
                   Type::value, Color::quiet, 154);

    setAlpha(0);
    Animation::run(this, Motion::arrive, [this] { setAlpha(1); });
    // The tip closes by itself after five seconds if nothing has closed it before.
    MainQueue::after(this, 5s, [this] { dispose(); });
}
