#pragma once

#include "storecore/model/BSPublish.h"
#include "ui/lists/TableViewCell.h"

class RemoteImageView;

/// A publication's card: title and date, perhaps a picture, and a few words about it.
class BSAccountPublishCell : public TableViewCell {
public:
    BSAccountPublishCell();

    void layoutPublish(const BSPublish& publish);
    void setHighlighted(bool highlighted) override;

    /// With the gap under the card.
    static double heightFor(const BSPublish& publish);

private:
    View* card_;
    Label* title_;
    Label* time_;
    RemoteImageView* thumbnail_;
    Label* brief_;
};
