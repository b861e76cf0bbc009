#pragma once

#include <sys/resource.h>

/// While it lives, no file of this process can be written beyond `bytes`: writes fail as they do on a full disk.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes = 0);
    ~FullDisk();
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit former_{};
};
