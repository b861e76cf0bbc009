#pragma once

#include "ui/view/View.h"

class RemoteImageView;

/// A verified account's rounded cover, with the badge over its corner.
class AccountCover : public View {
public:
    AccountCover();

    void setImageUrl(const QString& url);

private:
    RemoteImageView* picture_;
};
