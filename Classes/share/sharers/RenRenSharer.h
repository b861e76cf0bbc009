#pragma once

#include "share/clients/Renren.h"
#include "share/sharers/OAuth2Sharer.h"

/// Sets a status on Renren, or publishes a picture with a caption.
class RenRenSharer : public OAuth2Sharer<Renren> {
public:
    QString name() const override { return "RenRenSharer"; }
    QString title() const override { return "人人网"; }

protected:
    void promptAuthorization() override;
    void show() override;
    TextLimit textLimit() const override { return {140, TextLimit::Count::HalvesRoundedUp}; }
    /// The service counts a status in plain characters, whatever the form shows.
    bool validate() const override { return isPicture() || TextLimit().allows(status); }
    void send() override;
};
