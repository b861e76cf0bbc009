#include "translate/OfflineTranslator.h"

#include "core/NotificationCenter.h"
#include "engine/TransEngineApi.h"
#include "offline/TransPack.h"
#include "util/Notifications.h"

#include <QRegularExpression>

namespace {

const QString kPack = QStringLiteral("ce");

/// The engine's data lies among the caches, which may be emptied or damaged: then it is unpacked again.
bool loadPack(trans::TransEngineApi& engine)
{
    return engine.initEngine() == trans::Status::Ok ||
           (TransPack::unpack(TransPack::archivePath(kPack), kPack) == InstallResult::Done &&
            engine.initEngine() == trans::Status::Ok);
}

/// A chosen direction holds for a text with anything of its source language in it. Otherwise the text decides. A Latin
/// word or name on its own is not yet English: Chinese is full of them.
std::string directionOf(const QString& text, const LanguagePair& pair)
{
    static const QRegularExpression chinese(R"(\p{Han})"), english("[A-Za-z],? [a-z]");
    if (pair.code != "auto" && text.contains(pair.code == "c2e" ? chinese : english))
        return pair.code.toStdString();
    return std::string(trans::TransEngineApi::directionOf(text.toStdString()));
}

Translation::Status statusOf(trans::Status status, const QString& text)
{
    if (status == trans::Status::Cancelled)
        return Translation::Status::Stopped;
    return status == trans::Status::Ok && !text.isEmpty() ? Translation::Status::Complete : Translation::Status::Failed;
}

} // namespace

OfflineTranslator::OfflineTranslator()
    : engine_(std::make_unique<trans::TransEngineApi>(QFile::encodeName(TransPack::dataDir()).toStdString()))
{
    NotificationCenter::observe(lifetime_, Notifications::kOfflineDictsChanged, [this] { reloadEngine(); });
    reloadEngine();
}

OfflineTranslator::~OfflineTranslator() = default;

bool OfflineTranslator::hasTransData()
{
    return QFile::exists(TransPack::archivePath(kPack));
}

void OfflineTranslator::reloadEngine()
{
    worker_.post([engine = engine_.get()] {
        engine->releaseEngine();
        if (hasTransData())
            engine->initEngine();
    });
}

void OfflineTranslator::translate(Owner owner, const QString& text, const LanguagePair& pair, Progress progress,
                                  std::function<void(const Translation&)> done)
{
    const auto goesOn = [owner, running = Owner(running_), progress](std::size_t finished, std::size_t count) {
        // A step for every hundredth is all that anyone can see.
        if (finished * 100 / count != (finished - 1) * 100 / count)
            MainQueue::post(owner, [=] { progress(int(finished), int(count)); });
        return owner.alive() && running.alive();
    };
    const auto work = [engine = engine_.get(), owner, text, pair, goesOn]() -> Translation {
        if (!owner.alive() || !loadPack(*engine))
            return {text, pair, {}, Translation::Status::Failed};
        const trans::Translation result = engine->translate(text.toStdString(), directionOf(text, pair), goesOn);
        const QString translated = QString::fromStdString(result.text).trimmed();
        return {text, pair, translated, statusOf(result.status, translated)};
    };
    worker_.run(owner, work, std::move(done));
}
