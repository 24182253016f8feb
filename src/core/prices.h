#pragma once

// What client and game server must agree on about prices in coins. Apart from other rules, since nearly every
// file of the game knows those.
namespace velmora {

constexpr int kHintPrices[] = {30, 40, 40, 60};  // from HintType::freezeTime on
// Each further use of a hint in a round costs its price once more.
constexpr int hintCost(int price, int earlierUses) { return price * (earlierUses + 1); }

constexpr int kOtherCategoriesPrice = 80;  // for a new choice of categories

}  // namespace velmora
