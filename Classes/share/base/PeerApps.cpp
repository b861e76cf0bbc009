/*
 * Finds out which apps handle a scheme and opens links to them, through the desktop or whatever
 * replace has put in its place. openURL checks the scheme against a fixed list, then asks for a
 * handler, and only then launches.
 */
#include "share/base/PeerApps.h"

#include "core/Files.h"

#include <QProcess>
#include <QStandardPaths>

namespace {

/// Reads the desktop's tables itself: asking xdg-mime takes a tenth of a second for each scheme.
class Desktop : public PeerApps {
    bool hasHandler(const QString& scheme) const override
    {
        const QStringList applications = QStandardPaths::standardLocations(QStandardPaths::ApplicationsLocation);
        // The line break in front and the "=" behind make the key match a whole name at the start
        // of a line, so "weixin" is not found in "weixinopenapi".
        const QByteArray key = "\nx-scheme-handler/" + scheme.toLatin1() + '=';
        for (const QString& folder :
             QStandardPaths::standardLocations(QStandardPaths::GenericConfigLocation) + applications) {
            for (const char* table : {"/mimeapps.list", "/mimeinfo.cache"}) {
                if (namesInstalledEntry(Files::read(folder + table).value_or(QByteArray()), key))
                    return true;
            }
        }
        return false;
    }

    bool launch(const QString& link) override { return QProcess::startDetached("xdg-open", {link}); }

    static bool namesInstalledEntry(const QByteArray& table, const QByteArray& key)
    {
        for (qsizetype at = table.indexOf(key); at >= 0; at = table.indexOf(key, at + 1)) {
            // Looks back to the header of the group that the line stands in. For the first group
            // there is no line break before the bracket; lastIndexOf gives -1, and the slice
            // starts at 0.
            if (table.sliced(table.lastIndexOf("\n[", at) + 1).startsWith("[Removed"))
                continue;
            const QString entries = QString::fromUtf8(table.sliced(at + key.size())).section('\n', 0, 0);
            for (const QString& entry : entries.trimmed().split(';', Qt::SkipEmptyParts)) {
                // A table can still name an app that is gone, so "a.desktop;b.desktop;" counts
                // only if one of the two files exists.
                if (!QStandardPaths::locate(QStandardPaths::ApplicationsLocation, entry).isEmpty())
                    return true;
            }
        }
        return false;
    }
};

// Not owned: who sets it must keep it alive until replace(nullptr).
PeerApps* replacement = nullptr;

} // namespace

PeerApps& PeerApps::current()
{
    static Desktop desktop;
    return replacement ? *replacement : desktop;
}

void PeerApps::replace(PeerApps* other)
{
    replacement = other;
}

bool PeerApps::canOpen(const QString& scheme)
{
    return current().hasHandler(scheme);
}

bool PeerApps::openURL(const QString& link)
{
    static const QStringList known{kBrelo, kBreloApi,  kWeixin, kWeixinApi,     kQQ,
                                   kQQApi, kSinaWeibo, kMemvo,  kMemvoFavorites};
    static const QRegularExpression breloPartner(QRegularExpression::anchoredPattern("br[0-9a-f]{32}"));
    // A link without "://" comes back whole, matches no scheme and is refused.
    const QString scheme = link.section("://", 0, 0);
    return (known.contains(scheme) || breloPartner.match(scheme).hasMatch()) && canOpen(scheme) &&
           current().launch(link);
}
