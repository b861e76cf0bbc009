/*
 * Fills the whole cell with a `StateView` that shows the given icon and title.
 */
#include "query/KLDictNoResultCell.h"

#include "kit/widgets/StateView.h"

KLDictNoResultCell::KLDictNoResultCell(const QString& icon, const QString& title)
{
    setBackgroundColor(Color::page);
    auto* state = contentView()->add<StateView>();
    state->fillSuperview();
    state->showEmpty(icon, title);
}
