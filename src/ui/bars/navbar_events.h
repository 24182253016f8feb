#pragma once
#include "engine/event.h"

// What the navigation bar wants to hear of. They stand apart from the bar, so that a player's coins can
// change before any bar exists.
namespace velmora::NavbarEvents {

inline Event<> OnUpdateView;       // something that the bar shows has changed
inline Event<> OnCurrentXpUpdate;  // the player has won or lost experience

}  // namespace velmora::NavbarEvents
