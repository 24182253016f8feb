#pragma once
#include <string>
#include <string_view>

namespace velmora {

// What percentEncoded has made: %XX becomes that byte, and what isn't such a code stays as it is.
std::string percentDecoded(std::string_view text);

}  // namespace velmora
