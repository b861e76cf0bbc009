#include "core/UserDefaults.h"

#include "core/Paths.h"
#include "core/PropertyList.h"

#include <QFileInfo>

UserDefaults& UserDefaults::standard()
{
    static auto* const shared = new UserDefaults(Paths::preferences("defaults.plist"), kStandardTitle);
    return *shared;
}

UserDefaults::UserDefaults(QString path, const QString& title) : path_(std::move(path))
{
    const QVariant stored = PropertyList::read(path_);
    if (stored.typeId() == QMetaType::QVariantMap)
        values_ = stored.toMap();
    else if (QFileInfo::exists(path_))
        Files::putAside(path_, title);
}

QVariant UserDefaults::value(const QString& key) const
{
    const std::lock_guard lock(mutex_);
    return values_.value(key);
}

bool UserDefaults::flag(const QString& key, bool absent) const
{
    const QVariant stored = value(key);
    return stored.isValid() ? stored.toBool() : absent;
}

qint64 UserDefaults::integer(const QString& key, qint64 absent) const
{
    const QVariant stored = value(key);
    return stored.isValid() ? stored.toLongLong() : absent;
}

double UserDefaults::number(const QString& key, double absent) const
{
    const QVariant stored = value(key);
    return stored.isValid() ? stored.toDouble() : absent;
}

QString UserDefaults::text(const QString& key, const QString& absent) const
{
    const QVariant stored = value(key);
    return stored.isValid() ? stored.toString() : absent;
}

QDateTime UserDefaults::date(const QString& key) const
{
    const QVariant stored = value(key);
    return stored.typeId() == QMetaType::QDateTime ? stored.toDateTime() : QDateTime();
}

void UserDefaults::set(const QString& key, const QVariant& value)
{
    {
        const std::lock_guard lock(mutex_);
        if (values_.value(key) == value)
            return;
        if (value.isValid())
            values_.insert(key, value);
        else
            values_.remove(key);
        changed_ = true;
    }
    writer_.post([this] { synchronize(); });
}

bool UserDefaults::synchronize()
{
    const std::lock_guard fileLock(fileMutex_);
    std::unique_lock lock(mutex_);
    if (!std::exchange(changed_, false))
        return true;
    const QVariantMap values = values_;
    lock.unlock();

    if (PropertyList::write(path_, values, PropertyList::Format::Xml, Files::Access::OwnerOnly))
        return true;
    lock.lock();
    changed_ = true;
    return false;
}
