#pragma once

#include "ui/controls/ImageView.h"

/// A picture that leads somewhere.
class KLImageView : public ImageView {
public:
    KLImageView();

    /// A tap, while there is a link.
    std::function<void(const QString& link)> onInvokeImageLink;

    void setImage(const Picture& picture, bool animated);
    void setImageLink(const QString& link);

private:
    QString link_;
};
