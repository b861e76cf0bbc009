/*
 * Keeps unsent shares as property lists in a folder and sends them one at a time through quiet
 * sharers. The file name carries the state: it gets the sent mark before a send and loses it after
 * a plain failure, so a file left behind when the app ends tells the next flush whether the share
 * may have gone out. flushing_ is set from flush until the entry is dealt with, also while an
 * alert or a form is open, and keeps a second flush from taking the same file.
 */
#include "share/base/OfflineQueue.h"

#include "core/Clock.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "core/Reachability.h"
#include "settings/DictSettings.h"
#include "share/base/SharePicture.h"
#include "share/base/Sharer.h"
#include "ui/screens/Alert.h"

#include <QUuid>

namespace {

constexpr qsizetype kQuotedCharacters = 60;
/// Ends the name of an entry from before it goes out until its answer comes.
constexpr auto kSentMark = ".sent.plist";

QString folder()
{
    return Paths::applicationSupport("OfflineShares");
}

bool write(const OfflineQueue::Entry& entry)
{
    const ShareItem& item = entry.item;
    const QVariantMap values{{"sharer", entry.sharerName},
                             {"status", entry.status},
                             {"user", entry.userId},
                             {"kind", int(item.kind)},
                             {"title", item.title},
                             {"url", item.url},
                             {"typeName", item.typeName},
                             {"profile_update", item.profileUpdate},
                             {"image", SharePicture::resizeWithImage(item.image, 1, 1)}};
    // The time comes first so that sorting by name puts the oldest in front; the UUID keeps two
    // entries of the same millisecond apart.
    const QString name =
        QString("%1-%2.plist").arg(Clock::milliseconds()).arg(QUuid::createUuid().toString(QUuid::Id128));
    return PropertyList::write(folder() + '/' + name, values, PropertyList::Format::Binary, Files::Access::OwnerOnly);
}

/// The path is empty when nothing waits.
std::pair<QString, OfflineQueue::Entry> readOldest()
{
    // The pattern also matches names that end with the sent mark, so entries whose sending was cut
    // short are found too.
    for (const QFileInfo& file : QDir(folder()).entryInfoList({"*.plist"}, QDir::Files, QDir::Name)) {
        const QVariantMap values = PropertyList::read(file.filePath()).toMap();
        if (values.isEmpty()) {
            // Moved out of the way, since an unreadable file in front would hold up all entries
            // behind it.
            Files::putAside(file.filePath(), "待发送的分享");
            continue;
        }
        const ShareItem item{.kind = ShareItem::Kind(values["kind"].toInt()),
                             .title = values["title"].toString(),
                             .url = values["url"].toString(),
                             .image = QImage::fromData(values["image"].toByteArray()),
                             .typeName = values["typeName"].toString(),
                             .profileUpdate = values["profile_update"].toBool()};
        return {file.filePath(),
                {values["sharer"].toString(), item, values["status"].toString(), values["user"].toString()}};
    }
    return {};
}

} // namespace

void OfflineQueue::add(Owner owner, const Entry& entry, std::function<void(bool)> done)
{
    SharePicture::queue().run(owner, [entry] { return write(entry); }, std::move(done));
}

void OfflineQueue::flush()
{
    if (flushing_ || !Reachability::isConnected() || !QFileInfo::exists(folder()))
        return;
    flushing_ = true;
    SharePicture::queue().run(lifetime_, readOldest, [this](const std::pair<QString, Entry>& oldest) {
        if (oldest.first.isEmpty())
            flushing_ = false;
        else
            send(oldest.first, oldest.second);
    });
}

void OfflineQueue::send(const QString& path, const Entry& entry)
{
    const auto sharer = makeSharer_(entry.sharerName);
    if (!sharer)
        return forgetAndGoOn(path);
    // The app ended before the answer came.
    if (path.endsWith(kSentMark))
        return offerAgain(path, entry, "可能已经发送到" + sharer->title());
    // The login to the service may be somebody else's by now.
    if (!entry.userId.isEmpty() && entry.userId != DictSettings::sharedInstance().authUserId())
        return offerAgain(path, entry, "还没有发送到" + sharer->title());

    // "a.plist" becomes "a.plist.sent.plist": still found by readOldest and still sorted by its
    // time.
    const QString sent = path + kSentMark;
    sharer->quiet = true;
    sharer->shareDelegate = Owner(lifetime_).guard([=, this, title = sharer->title()](const ShareOutcome& outcome) {
        if (outcome.kind == ShareOutcome::Kind::Finished)
            return forgetAndGoOn(sent);
        if (outcome.kind == ShareOutcome::Kind::Unanswered)
            return offerAgain(sent, entry, "可能已经发送到" + title);
        // With its plain name back, the entry can be sent afresh by a later flush. The person is
        // asked only while there is a network; without one the failure says little. If the
        // renaming fails, the mark stays and the next flush asks.
        if (outcome.kind == ShareOutcome::Kind::Failed && QFile::rename(sent, path) && Reachability::isConnected())
            return offerAgain(path, entry, "没能发送到" + title);
        // A cancelled share keeps its mark, because it may have been cut short in the middle of
        // sending. The next flush then asks the person and does not send it twice by itself.
        flushing_ = false;
    });
    SharePicture::queue().run(
        lifetime_, [path, sent] { return Files::move(path, sent); },
        [sharer, entry](bool marked) {
            // Without the mark nothing is sent: if the app ended during the send, the next run
            // would send the entry again unasked. flushing_ stays set then, so this queue sends
            // nothing more.
            if (marked)
                sharer->resume(entry.item, entry.status);
        });
}

void OfflineQueue::offerAgain(const QString& path, const Entry& entry, const QString& whatHappened)
{
    const auto edit = [=, this] {
        const auto sharer = makeSharer_(entry.sharerName);
        // The file stays until the form has been dealt with; the next flush takes up one that was closed.
        sharer->shareDelegate = Owner(lifetime_).guard([this, path](const ShareOutcome& outcome) {
            if (outcome.kind == ShareOutcome::Kind::Finished || outcome.kind == ShareOutcome::Kind::Queued)
                return forgetAndGoOn(path);
            // The person's own try has gone unanswered as well, so the file is marked and the next
            // flush asks again. A path that has the mark already gets it twice, which send reads
            // in the same way.
            if (outcome.kind == ShareOutcome::Kind::Unanswered)
                QFile::rename(path, path + kSentMark);
            flushing_ = false;
        });
        sharer->resume(entry.item, entry.status);
    };
    Alert::show(lifetime_, whatHappened, entry.status.left(kQuotedCharacters),
                {{"放弃", Choice::Role::Destructive, [this, path] { forgetAndGoOn(path); }},
                 {"重新发送", Choice::Role::Default, edit},
                 {"以后再说", Choice::Role::Cancel, [this] { flushing_ = false; }}});
}

void OfflineQueue::forgetAndGoOn(const QString& path)
{
    // An entry that cannot be removed would be sent for ever: nothing more goes out in this run.
    if (!Files::remove(path))
        return;
    // Cleared first, as flush returns at once while it is set.
    flushing_ = false;
    flush();
}
