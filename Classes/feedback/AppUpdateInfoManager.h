#pragma once

#include "core/Lifetime.h"
#include "feedback/AppUpdateInfoParser.h"

#include <QDateTime>

/// Asks whether there is a newer version, and keeps the last answer. Main thread.
class AppUpdateInfoManager {
public:
    /// Nothing when the check has failed.
    using Done = std::function<void(const std::optional<AppUpdateInfo>&)>;

    static AppUpdateInfoManager& sharedInstance();
    AppUpdateInfoManager();

    const AppUpdateInfo& info() const { return info_; }

    void checkAppUpdate(Owner owner, Done done);
    /// Whether the last answer is a day old.
    bool needCheckAppUpdate() const;
    /// Checks only then; otherwise `done` is never called.
    void checkAppUpdatePeriod(Owner owner, Done done);
    /// True, and the stored answer is dropped, unless that names a newer version.
    bool isAppUpdated();

private:
    void save() const;

    AppUpdateInfo info_;
    QDateTime checkUpdateInfoDate_;
    Lifetime lifetime_;
};
