#include "ui/view/Input.h"

#include "ui/view/View.h"

QPointF Touch::in(const View* target) const
{
    return target->mapFromScene(position);
}
