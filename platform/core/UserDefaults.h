#pragma once

#include "core/SerialQueue.h"

#include <QDateTime>
#include <QVariantMap>

/// Small typed values by key, usable on any thread, in one property list that only its owner can read.
///
/// A change is seen at once and written in the background straight after; nobody has to ask for that.
class UserDefaults {
public:
    /// The app's own, in Library/Preferences.
    static UserDefaults& standard();
    /// What people are told was damaged when it is those.
    static constexpr auto kStandardTitle = "设置";

    /// A damaged file is put aside and reported as `title`.
    UserDefaults(QString path, const QString& title);

    bool contains(const QString& key) const { return value(key).isValid(); }
    /// Invalid when absent.
    QVariant value(const QString& key) const;

    bool flag(const QString& key, bool absent = false) const;
    qint64 integer(const QString& key, qint64 absent = 0) const;
    double number(const QString& key, double absent = 0) const;
    QString text(const QString& key, const QString& absent = {}) const;
    /// Invalid when absent or no date. Kept to the second.
    QDateTime date(const QString& key) const;

    /// Anything that a property list holds. An invalid value removes the key.
    void set(const QString& key, const QVariant& value);
    void remove(const QString& key) { set(key, {}); }

    /// Writes outstanding changes before it returns; false when the disk refused them.
    bool synchronize();

private:
    const QString path_;
    mutable std::mutex mutex_;
    QVariantMap values_;
    bool changed_ = false;
    std::mutex fileMutex_;
    SerialQueue writer_{"defaults"};
};
