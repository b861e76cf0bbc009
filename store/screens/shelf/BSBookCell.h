#pragma once

#include "storecore/shelf/Shelf.h"
#include "ui/controls/Control.h"

class Button;
class ImageView;
class Label;
class ProgressView;
class RemoteImageView;

/// One item on the shelf: its framed cover and its name, with marks for an account, an update and a download.
class BSBookCell : public Control {
public:
    /// Where the cover lies in a tile.
    static constexpr QRectF kCover{8, 12, 88, 88};

    BSBookCell();

    void showItem(const Shelf::Item& item, bool isEditing);
    /// The bar shows until the progress is 1.
    void setProgress(double progress);

    /// The close button of the edit mode was pressed.
    std::function<void()> onDelete;

    QString accessibleValue() const override;

protected:
    void stateChanged() override;
    QString shownText() const override;

private:
    RemoteImageView* cover_;
    View* veil_;
    View* selection_;
    ImageView* verified_;
    Label* name_;
    ProgressView* progress_;
    ImageView* update_;
    Button* close_;
};

/// The last tile of the shelf, which leads into the store.
class StoreEntranceTile : public Control {
public:
    StoreEntranceTile();

    void setHasNewUpdate(bool hasNewUpdate);

protected:
    void draw(QPainter& painter) override;

private:
    ImageView* updateReminder_;
};
