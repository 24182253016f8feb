#pragma once
#include <string>

namespace velmora {

// How one purchase at a store has ended.
struct IAPPurchaseResult {
  std::string receipt;
  int response = 0;           // 0: paid
  std::string errorMessage;   // why not
  std::string purchaseToken;  // otherwise it is in the receipt
  std::string productId;      // what was paid for

  // What the game server verifies; empty when there is none.
  std::string GetPurchaseToken() const;
};

}  // namespace velmora
