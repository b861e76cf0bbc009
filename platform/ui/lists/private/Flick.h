#pragma once

#include "core/Lifetime.h"

#include <QPointF>

/// How scrolled things go on after the finger has left.
namespace Flick {

bool isFastEnough(QPointF velocity);

/// Calls `step` with the way since the former frame, slower and slower. To stop it, end or renew the owner's lifetime.
void run(Owner owner, QPointF velocity, std::function<void(QPointF)> step, std::function<void()> done = {});

} // namespace Flick
