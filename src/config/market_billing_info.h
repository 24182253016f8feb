#pragma once
#include <string>

#include "config/app_constants.h"

namespace velmora {

// How a phone reaches the billing service of a store; empty for a market that has none. A desktop reaches the
// same one for all.
struct MarketBillingInfo {
  std::string publicKey;    // of the store, Base64 DER: purchases are signed with its private half
  std::string bindAction;   // the action that binds the store's billing service
  std::string packageName;  // of the store's program
};

MarketBillingInfo GetMarketBillingInfo(StoreMarket market);

}  // namespace velmora
