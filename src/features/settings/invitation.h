#pragma once
#include <string>

// Asks others to install the game. Both sides are rewarded when they enter the player's code.
namespace velmora::Invitation {

// Both through the share sheet.
void Share();
void ShareScreenshot(const std::string& file);  // with a picture of it

}  // namespace velmora::Invitation
