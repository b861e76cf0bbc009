#pragma once

#include <QMap>
#include <QString>

#include <optional>

/// While it lives, follows what this process has made the drive promise about a folder: all that a power cut must
/// leave.
///
/// What is there at the start is safe. After that a file has the content of its last flush, or none, and a folder has
/// the names of its last flush.
class PowerCut {
public:
    /// By path below the folder; a folder has no content.
    using Remains = QMap<QString, std::optional<QByteArray>>;

    explicit PowerCut(const QString& folder);
    ~PowerCut();
    PowerCut(const PowerCut&) = delete;
    PowerCut& operator=(const PowerCut&) = delete;

    /// What a cut at this moment would leave.
    Remains now() const;
    /// The same for every moment since the start, the last being now.
    QList<Remains> atEveryStep() const;

    /// Makes `folder` hold just that.
    static void restore(const Remains& remains, const QString& folder);
};
