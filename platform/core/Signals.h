#pragma once

#include <functional>

namespace Signals {

/// Ctrl+C, a closed terminal and the end of the session call `quit` from the main loop in place of killing the process,
/// so that it can save and clear up. Once, after the application object has been made.
void onQuit(std::function<void()> quit);

} // namespace Signals
