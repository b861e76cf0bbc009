// Preloaded into a program, this counts its changes to the disk and strikes at a chosen one: with KILL_AT=n the
// program is killed before it, with FULL_AT=n the disk is full from then on. It says so on the standard output.

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <dlfcn.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

int chosenStep(const char* variable)
{
    const char* value = std::getenv(variable);
    return value ? std::atoi(value) : 0;
}

/// Whether the step goes ahead.
bool step(bool needsSpace)
{
    static const int killAt = chosenStep("KILL_AT");
    static const int fullAt = chosenStep("FULL_AT");
    static std::atomic<int> steps = 0;
    const int now = ++steps;
    if (now == killAt || now == fullAt)
        syscall(SYS_write, STDOUT_FILENO, "struck\n", 7);
    if (now == killAt)
        std::raise(SIGKILL);
    return !needsSpace || fullAt == 0 || now < fullAt;
}

template <class Result, class... Arguments>
Result forward(bool allowed, const char* name, Arguments... arguments)
{
    if (allowed)
        return reinterpret_cast<Result (*)(Arguments...)>(dlsym(RTLD_NEXT, name))(arguments...);
    errno = ENOSPC;
    return -1;
}

} // namespace

extern "C" {

ssize_t write(int file, const void* bytes, size_t count)
{
    return forward<ssize_t>(file <= STDERR_FILENO || step(true), "write", file, bytes, count);
}

ssize_t pwrite64(int file, const void* bytes, size_t count, off64_t offset)
{
    return forward<ssize_t>(step(true), "pwrite64", file, bytes, count, offset);
}

int mkdir(const char* path, mode_t mode)
{
    return forward<int>(access(path, F_OK) == 0 || step(true), "mkdir", path, mode);
}

int renameat2(int fromFolder, const char* from, int toFolder, const char* to, unsigned flags)
{
    return forward<int>(step(false), "renameat2", fromFolder, from, toFolder, to, flags);
}

int unlink(const char* path) noexcept
{
    return forward<int>(step(false), "unlink", path);
}
}
