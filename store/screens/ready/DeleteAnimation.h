#pragma once

#include "core/Lifetime.h"

class BSShelfView;

/// Makes the shelf's tiles in sight wobble for a few seconds, as a sign that they can be deleted.
///
/// Nothing calls it yet: while the shelf is edited, each tile has a button for that.
class DeleteAnimation {
public:
    explicit DeleteAnimation(BSShelfView& shelf) : shelf_(shelf) {}

    void startDeleteAnimation();
    void stopDeleteAnimation();

private:
    void turnTiles(double degrees);

    BSShelfView& shelf_;
    Lifetime wobbling_;
};
