#pragma once
#include <string>

// Lets the player hand a text and a picture to somebody else: a small window with the ways that a desktop
// has.
namespace velmora::ShareSheet {

// Without the file, or when it isn't there, the text goes alone.
void share(const std::string& text, const std::string& file = "");

}  // namespace velmora::ShareSheet
