/*
 * Maps each status of a load or a translation to a fixed English phrase.
 */
#include "engine/Translation.h"

namespace trans {

const char* describe(Status status)
{
    // There is no default case, so that compilers can warn about an enumerator without a phrase.
    switch (status) {
    case Status::Ok: return "ok";
    case Status::UnknownPair: return "no such language pair";
    case Status::PackMissing: return "the pack is not installed";
    case Status::PackDamaged: return "the pack is damaged";
    case Status::BadSwitch: return "a switch is unknown or has an unusable value";
    case Status::NotLoaded: return "the pair is not loaded";
    case Status::Cancelled: return "cancelled";
    }
    return "";
}

} // namespace trans
