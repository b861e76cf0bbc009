#pragma once

#include "database/IndexDataItem.h"
#include "ui/controls/Control.h"

class Label;
class RemoteImageView;

/// A card of the feed: a picture, a title, its translation, and the source.
class BasicIndexCell : public Control {
public:
    BasicIndexCell();

    /// It does not depend on whether the picture has come, so nothing moves when it does.
    static double heightFor(const IndexDataItem& item);

    void show(const IndexDataItem& item);

    QString accessibleValue() const override;

protected:
    void layoutSubviews() override;
    void stateChanged() override;
    QString shownText() const override;

private:
    RemoteImageView* imageView_;
    Label* labelEN_;
    Label* labelCN_;
    View* divider_;
    Label* labelFrom_;
    View* shade_;
};
