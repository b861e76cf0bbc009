#pragma once

#include "core/Lifetime.h"

/// What sounds and the camera stand on. When it is first used it loads its plug-ins, and after an installation lists
/// them all, which takes seconds: so that is done beside the main thread.
namespace MediaSystem {

/// Runs `step` once everything is ready: inside this call when it is already. Main thread only.
void whenReady(Owner owner, std::function<void()> step);

} // namespace MediaSystem
