#pragma once
#include <algorithm>

#include "config/app_constants.h"
#include "core/prices.h"

namespace velmora {

// What a hint costs now. `usedHint` gets a question's.
template <class Questions, class UsedHint>
int hintCost(HintType hint, const Questions& questions, UsedHint usedHint) {
  const auto uses = std::ranges::count(questions, hint, usedHint);
  return hintCost(AppConstants::hintPriceTable[hint], static_cast<int>(uses));
}

}  // namespace velmora
