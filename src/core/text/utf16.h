#pragma once
#include <string>
#include <string_view>

// Texts are UTF-8 everywhere. These few operations count or use UTF-16 units, as the server and the other
// clients do.
namespace velmora::Utf16 {

std::u16string from(std::string_view utf8);
std::string toUtf8(std::u16string_view text);  // half a surrogate pair becomes U+FFFD
size_t length(std::string_view utf8);
// The first characters that fit into so many units; a surrogate pair is never cut in two.
std::string_view first(std::string_view utf8, size_t units);

}  // namespace velmora::Utf16
