#include "lookup/ClipboardLookup.h"

#include "clipboard/Clipboard.h"
#include "lookup/KLDictQuerier.h"
#include "settings/DictSettings.h"
#include "stats/StatManager.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace {

constexpr qsizetype kTooLong = 50;
/// On Wayland a window learns what is on the clipboard as it becomes the active one again, just before it knows that.
constexpr std::chrono::milliseconds kReturn{200};

QString clipboardText()
{
    const QMimeData* data = Clipboard::content();
    // Password managers mark what they copy.
    return data && !data->hasFormat("x-kde-passwordManagerHint") ? data->text() : QString();
}

} // namespace

void ClipboardLookup::start()
{
    const DictSettings& settings = DictSettings::sharedInstance();
    if (watcher_ || !settings.clipboardQuery() || settings.isSharing())
        return;
    lastText_ = clipboardText();
    watcher_ = std::make_unique<QObject>();
    QObject::connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, watcher_.get(),
                     [this] { change_.start(kReturn, [this] { poll(); }); });
    if (!Clipboard::tellsOfEveryChange())
        timer_.repeat(std::chrono::seconds(3), [this] { poll(); });
}

void ClipboardLookup::stop()
{
    timer_.stop();
    change_.stop();
    watcher_.reset();
    lastText_.clear();
}

void ClipboardLookup::poll()
{
    const QString text = clipboardText();
    if (std::exchange(lastText_, text) == text || text.size() >= kTooLong)
        return;
    if (const auto word = KLDictQuerier::sharedInstance().definitionOfText(text)) {
        StatManager::sharedInstance().onClipboardQueryEvent("kClipboardQuery");
        if (onFound)
            onFound(*word);
    }
}
