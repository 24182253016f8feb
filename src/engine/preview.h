#pragma once
#include <string>

namespace velmora {

// Draws one scene or template alone: into a PNG file, or in a window when none is named. Returns the
// program's exit code; a fault in the file is told on standard error.
int preview(const std::string& file, const std::string& png);

}  // namespace velmora
