#pragma once
#include <string>
#include <string_view>

namespace velmora {

// Letters that nobody can guess, each of the alphabet equally likely.
std::string randomText(size_t length, std::string_view alphabet);

}  // namespace velmora
