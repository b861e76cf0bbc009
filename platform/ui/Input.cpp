#include "ui/Input.h"

#include "ui/View.h"

QPointF Touch::in(const View* target) const
{
    return target->mapFromScene(position);
}
