#pragma once

#include <string>
#include <string_view>

namespace trans {

/// Gives each token of `target` that was copied from the source the capitals that it has among the tokens of `source`.
std::string CnTrueCase(std::string_view source, std::string_view target);

} // namespace trans
