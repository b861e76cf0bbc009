#pragma once

#include "core/Lifetime.h"

/// What sounds and the camera stand on. It lists its plug-ins when it is first used, which after an installation takes
/// seconds, and so does it beside the main thread.
namespace MediaSystem {

/// Runs `step` once everything is ready: inside this call when it is already. Main thread only.
void whenReady(Owner owner, std::function<void()> step);

} // namespace MediaSystem
