#pragma once
#include <string>

#include "engine/action.h"

// The offer of a time in which the player may have any number of games: its price, and buying it.
namespace velmora::UnlimitedGames {

double Price();  // in coins; a discount can make it a fraction
std::string PriceText();
std::string OfferTime();  // how long the games would last, in words

// Asks whether to buy, or says that the coins don't suffice, and then leads to the shop. `price` is the text
// of the button that buys. `bought` runs once the player has the games, also when the asking screen is closed
// by then.
void Offer(const std::string& price, Action bought, Action openShop);
void ShowNotEnoughCoins(Action openShop);

}  // namespace velmora::UnlimitedGames
