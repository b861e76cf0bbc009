#pragma once

#include <stdexcept>

namespace trans {

/// Why a pack cannot be loaded. Thrown only while loading; the engine's front turns it into a status.
class PackError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

} // namespace trans
