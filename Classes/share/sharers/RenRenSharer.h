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
    /// The service counts a status in plain characters, and the caption of a picture as other micro-blogs do.
    TextLimit textLimit() const override
    {
        return {140, isPicture() ? TextLimit::Count::HalvesRoundedUp : TextLimit::Count::Plain};
    }
    void send() override;
};
