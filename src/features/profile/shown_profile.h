#pragma once
#include "engine/node.h"
#include "features/profile/player_statistics.h"

namespace velmora::ShownProfile {

// Finds out how a player has done.
void Load(const AbstractPlayer& player, Action onLoaded);

// Opens the profile of a player over the screen that holds `parent`. For games with such a page (ui/pages.h).
void Open(const AbstractPlayer& player, Ref<Node> parent, bool force = false);

}  // namespace velmora::ShownProfile
