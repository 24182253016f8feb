#pragma once
#include <string>

#include "core/settings.h"

namespace velmora {

// Reads the settings of this installation and opens the loading scene. Throws SettingsError when there are
// none.
void startGame(const std::string& settings = Settings::defaultPath());

}  // namespace velmora
