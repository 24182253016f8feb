#pragma once
#include <string>
#include <string_view>

namespace velmora {

// Replaces every occurrence of `from`, which is not empty.
void replaceAll(std::string& text, std::string_view from, std::string_view to);
std::string trimmed(std::string_view text);    // without spaces around it
std::string lowerCase(std::string_view text);  // Latin letters only

// For a value inside an address: everything but letters, digits and -_.~ as %XX.
std::string percentEncoded(std::string_view text);

}  // namespace velmora
