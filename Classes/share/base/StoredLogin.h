#pragma once

#include "core/Setting.h"

/// A service's tokens in the user defaults, which only their owner can read. They count only for the host that gave
/// them out, whatever the configuration names later.
class StoredLogin {
public:
    StoredLogin(const QString& key, QString host) : setting_(key), host_(std::move(host)) {}

    QVariantMap operator()() const
    {
        const QVariantMap values = setting_();
        return values["host"] == host_ ? values : QVariantMap();
    }

    void set(QVariantMap values) const
    {
        values["host"] = host_;
        setting_.set(values);
    }

    void clear() const { setting_.clear(); }

private:
    Setting<QVariantMap> setting_;
    QString host_;
};
