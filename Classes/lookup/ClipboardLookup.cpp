#include "lookup/ClipboardLookup.h"

#include "lookup/KLDictQuerier.h"
#include "settings/DictSettings.h"
#include "stats/StatManager.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QRegularExpression>

namespace {

constexpr qsizetype kTooLong = 50;

QString clipboardText()
{
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    // Password managers mark what they copy.
    return data && !data->hasFormat("x-kde-passwordManagerHint") ? data->text() : QString();
}

/// A selection often takes a quote or a full stop along.
std::optional<KLDictWord> lookUp(QString text)
{
    static const QRegularExpression outerPunctuation(R"(^[\p{P}\s]+|[\p{P}\s]+$)");
    const KLDictQuerier& querier = KLDictQuerier::sharedInstance();
    if (auto word = querier.definitionOfWord(text))
        return word;
    return querier.definitionOfWord(text.remove(outerPunctuation));
}

} // namespace

void ClipboardLookup::start()
{
    const DictSettings& settings = DictSettings::sharedInstance();
    if (watcher_ || !settings.clipboardQuery() || settings.isSharing())
        return;
    lastText_ = clipboardText();
    watcher_ = std::make_unique<QObject>();
    QObject::connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, watcher_.get(), [this] { poll(); });
    // Not every desktop tells a window without focus of a change.
    timer_.repeat(std::chrono::seconds(3), [this] { poll(); });
}

void ClipboardLookup::stop()
{
    timer_.stop();
    watcher_.reset();
    lastText_.clear();
}

void ClipboardLookup::poll()
{
    const QString text = clipboardText();
    if (std::exchange(lastText_, text) == text || text.size() >= kTooLong)
        return;
    if (const auto word = lookUp(text)) {
        StatManager::sharedInstance().onClipboardQueryEvent("kClipboardQuery");
        if (onFound)
            onFound(*word);
    }
}
