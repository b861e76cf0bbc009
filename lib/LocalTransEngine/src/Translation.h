#pragma once

#include "engine/Trace.h"

#include <cstddef>
#include <functional>
#include <string>

namespace trans {

enum class Status {
    Ok,
    UnknownPair, ///< The code is none of the eight pairs.
    PackMissing, ///< The pair is not installed.
    PackDamaged, ///< The pair's files are cut off, altered, or hold settings that cannot be used.
    BadSwitch,   ///< A switch is unknown, or the pair is sound but cannot be loaded with those given.
    NotLoaded,   ///< A text was given for a pair that has not been loaded.
    Cancelled,   ///< The progress callback asked to stop.
};

/// A few English words for logs and the command line.
const char* describe(Status status);

struct Translation {
    Status status = Status::Ok;
    /// UTF-8. When cancelled, the sentences that were finished; after any other failure, empty.
    std::string text;
    /// Empty unless the pair was loaded with "verbose" 2.
    Trace trace = Trace();
};

/// Called on the translating thread after every sentence. Answering false leaves the rest untranslated.
using Progress = std::function<bool(std::size_t sentencesDone, std::size_t sentenceCount)>;

} // namespace trans
