#pragma once

// What client and game server must agree on about the help with a question.
namespace velmora {

enum class HintType { none, freezeTime, removeTwoWrong, answerTwice, popularAnswers };

constexpr int kHintPrices[] = {30, 40, 40, 60};  // coins, from freezeTime on
// Each further use of a hint in a game costs its price once more.
constexpr int hintCost(int price, int earlierUses) { return price * (earlierUses + 1); }

}  // namespace velmora
