#pragma once

#include <cstdio>
#include <cstdlib>

/// Ends a process that has saved everything and let go of its application object.
///
/// Its statics stay. A thread may still be at work, or about to end, which Qt cannot wait for entirely: where OpenSSL
/// cleans up at the same moment, for one, both free the same memory.
[[noreturn]] inline void endProcess(int status)
{
    std::fflush(nullptr);
    std::_Exit(status);
}
