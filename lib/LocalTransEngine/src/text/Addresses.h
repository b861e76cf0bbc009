#pragma once

#include <string_view>

namespace trans {

/// The length of the web address, e-mail address or file name that starts at a position, or 0. Marks that close the
/// sentence after it do not count. No step may cut or respell such a name: it would lead somewhere else.
std::size_t AddressLength(std::u32string_view text, std::size_t position);

bool IsAddress(std::string_view token);

} // namespace trans
