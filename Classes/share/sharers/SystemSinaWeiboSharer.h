/*
 * Carries the same name and title as SinaWeiboSharer, but its send() only presents a sheet, which
 * sheet_ owns for as long as the sharer lives.
 */
#pragma once

#include "share/base/Sharer.h"
#include "share/clients/ComposeSheet.h"

/// Fills the system's compose sheet, which posts by itself.
class SystemSinaWeiboSharer : public Sharer {
public:
    QString name() const override { return "SinaWeiboSharer"; }
    QString title() const override { return "新浪微博"; }
    bool isAvailable() const override { return bool(ComposeSheet::make); }

protected:
    void share() override;
    void send() override { presentUI(); }

private:
    void presentUI();
    QString initialText() const;

    std::unique_ptr<ComposeSheet> sheet_;
};
