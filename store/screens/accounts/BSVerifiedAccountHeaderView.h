#pragma once

#include "ui/view/View.h"

class AccountCover;
class Button;
class Label;
class RemoteImageView;

/// The top of a verified account's page: its pictures, the number of its fans, and two buttons.
class BSVerifiedAccountHeaderView : public View {
public:
    BSVerifiedAccountHeaderView(std::function<void()> showDetail, std::function<void()> toggleFollowing);

    void setCover(const QString& url);
    void setBackground(const QString& url);
    void refreshFansCount(qint64 count);
    void refreshIsFaved(bool followed);
    void setFavEnabled(bool enabled);

private:
    RemoteImageView* background_;
    AccountCover* cover_;
    Button* btnFav_;
    Label* fansCount_;
};
