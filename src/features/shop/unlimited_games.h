#pragma once
#include <string>

#include "engine/action.h"
#include "engine/node.h"

// The offer of a time in which the player may have any number of games: its price, and buying it.
namespace velmora::UnlimitedGames {

double Price();  // in coins; a discount can make it a fraction
std::string PriceText();
std::string OfferTime();  // what is left of the day, in words

// Whoever offers them: where the popups open, and how the player gets from there to the shop.
struct Seller {
  Ref<Node> parent;
  Ref<Node> offerPopup, generalPopup;  // templates
  Action openShop;
};

// Asks whether to buy, or says that the coins don't suffice. `price` is the text of the button that buys.
// `bought` runs once the player has the games, also when the asking screen is closed by then.
void Offer(const Seller& seller, const std::string& price, Action bought);
void ShowNotEnoughCoins(const Seller& seller);

}  // namespace velmora::UnlimitedGames
