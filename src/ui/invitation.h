#pragma once
#include <string>

#include "config/market_links.h"

// Asks others to install the game. Both sides are rewarded when they enter the player's code.
namespace velmora::Invitation {

// Through the share sheet, by a letter or by a text message. Whom it goes to is chosen there.
void Share();
void Mail();
void Sms();

// Through the share sheet, with a picture of the game.
void ShareScreenshot(const std::string& file, const std::string& link = MarketLinks::DownloadLink);
void ShareClan(const std::string& clan, const std::string& file);  // asks to join it
void ShareLevel(const std::string& file);                          // that the player has reached

}  // namespace velmora::Invitation
