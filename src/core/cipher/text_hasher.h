#pragma once
#include <string>
#include <string_view>

namespace velmora::TextHasher {

// What a file is called whose name must not tell what it holds.
std::string HashName(std::string_view name);

}  // namespace velmora::TextHasher
