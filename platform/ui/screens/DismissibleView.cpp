#include "ui/screens/DismissibleView.h"

#include <QKeyEvent>

bool DismissibleView::touchBegan(const Touch&)
{
    dismiss();
    return true;
}

bool DismissibleView::keyPressed(const QKeyEvent& key)
{
    if (key.key() != Qt::Key_Escape)
        return false;
    dismiss();
    return true;
}
