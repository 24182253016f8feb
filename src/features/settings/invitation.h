#pragma once

// Asks others to install the game. Both sides are rewarded when they enter the player's code.
namespace velmora::Invitation {

void Share();  // through the share sheet

}  // namespace velmora::Invitation
