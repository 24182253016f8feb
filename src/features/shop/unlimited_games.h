#pragma once
#include <string>

#include "engine/action.h"
#include "engine/node.h"

// The offer of a time in which the player may have any number of games: its price, and buying it.
namespace velmora::UnlimitedGames {

double Price();  // in coins; a discount can make it a fraction
std::string PriceText();
std::string OfferTime();  // what is left of the day, in words

// Asks whether to buy, or says that the coins don't suffice. `bought` runs once the player has the games,
// also when the asking screen is closed by then. `popup` is a template of the general popup.
void Offer(Ref<Node> parent, Ref<Node> popup, Action bought);
void ShowNotEnoughCoins(Ref<Node> parent, Ref<Node> popup);

}  // namespace velmora::UnlimitedGames
