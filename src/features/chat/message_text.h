#pragma once
#include <string>

#include "engine/label.h"

namespace velmora {

// What somebody has written begins at the side from which it is read, whatever the game's language is.
void showMessage(Label& label, const std::string& text);
bool isBlank(std::string text);  // nothing in it can be seen

}  // namespace velmora
