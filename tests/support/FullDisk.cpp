/*
 * Lowers the soft file size limit of the process, and restores it at the end.
 */
#include "testsupport/FullDisk.h"

#include <csignal>

FullDisk::FullDisk(rlim_t bytes)
{
    // The signal's default action would end the process; when it is ignored, the write fails with
    // EFBIG.
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &former_);
    const rlimit limit{bytes, former_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
}

FullDisk::~FullDisk()
{
    setrlimit(RLIMIT_FSIZE, &former_);
}
