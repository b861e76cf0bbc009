#pragma once

#include <QMap>
#include <QSet>
#include <QString>

/// Which of the listed cameras have been pulled out. Qt lists one that was there from the start twice, under two ids,
/// and strikes out only one of them; whoever opens the other waits for it on the main thread for a minute.
class GoneCameras {
public:
    /// To be told of every change: the name of each listed camera by its id.
    void update(const QMap<QByteArray, QString>& listed);
    bool contains(const QByteArray& id) const { return gone_.contains(id); }

private:
    QMap<QByteArray, QString> former_;
    QSet<QByteArray> gone_;
};
