#pragma once
#include <string>

namespace velmora {

// How the purchase manager reaches the billing service of a store; empty for a store that it doesn't support.
struct MarketBillingInfo {
  std::string publicKey;    // of the store, Base64 DER: purchases are signed with its private half
  std::string bindAction;   // the action that binds the store's billing service
  std::string packageName;  // of the store's program
};

}  // namespace velmora
