#pragma once

// What client and game server must agree on about a match between two.
namespace velmora {

constexpr int kRounds = 6;
constexpr int kQuestions = 3;              // in each round
constexpr int kOtherCategoriesPrice = 80;  // coins for a new choice of categories

}  // namespace velmora
