#pragma once
#include <algorithm>

#include "config/app_constants.h"

namespace velmora {

// Each further use of a hint in a game costs its price once more. `usedHint` gets a question's.
template <class Questions, class UsedHint>
int hintCost(HintType hint, const Questions& questions, UsedHint usedHint) {
  const auto uses = std::ranges::count(questions, hint, usedHint);
  return AppConstants::hintPriceTable[hint] * static_cast<int>(uses + 1);
}

}  // namespace velmora
