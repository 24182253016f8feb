#pragma once
#include <string>

#include "engine/action.h"
#include "engine/drawing/color.h"

namespace velmora {

// One choice in a popup that offers several.
struct MenuItemData {
  std::string title;
  Action action;
  std::string icon;         // a picture's name; none at first
  Color color{0, 0, 0, 0};  // fully transparent: the button keeps its own
};

}  // namespace velmora
