#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace velmora::Base64 {

std::string encode(std::string_view bytes);  // padded, without line breaks
// White space is skipped; none for any other character outside the alphabet and for wrong length or padding.
std::optional<std::string> decode(std::string_view text);

}  // namespace velmora::Base64
