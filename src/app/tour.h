#pragma once
#include <filesystem>

namespace velmora {

// Plays a short game by itself, without a display, and leaves pictures of it in the folder. False when
// something in it went wrong.
bool takeTour(const std::filesystem::path& folder);

}  // namespace velmora
