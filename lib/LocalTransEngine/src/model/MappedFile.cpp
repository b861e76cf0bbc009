/*
 * Maps a regular file for reading and unmaps it on destruction. The descriptor is closed at once,
 * because a mapping outlives it.
 */
#include "engine/model/MappedFile.h"

#include "engine/config/PackError.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace trans {

MappedFile::MappedFile(const std::string& path)
{
    // O_NONBLOCK keeps the open from waiting on a pipe, which S_ISREG then rejects.
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    struct stat status = {};
    const bool regular = file >= 0 && ::fstat(file, &status) == 0 && S_ISREG(status.st_mode);
    const auto size = static_cast<std::size_t>(status.st_size);
    // mmap refuses a length of zero, so an empty file gets no mapping and the destructor skips it.
    void* data = regular && size > 0 ? ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : nullptr;
    if (file >= 0)
        ::close(file);
    if (!regular || data == MAP_FAILED)
        throw PackError("Can not open file " + path + " with mode rb");
    bytes_ = {static_cast<const char*>(data), size};
}

MappedFile::~MappedFile()
{
    if (!bytes_.empty())
        ::munmap(const_cast<char*>(bytes_.data()), bytes_.size());
}

} // namespace trans
