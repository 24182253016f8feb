#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/event.h"
#include "engine/stage.h"
#include "features/shop/billing/iap_purchase_result.h"
#include "platform/phone_store.h"

namespace velmora {

// Stands between the payment flow and the store that takes the player's money; which one depends on the
// build's market. All outcomes come as events. A purchase stays open until Consume, and whoever wants to buy
// meanwhile gets that one reported again: nobody pays for the next thing before the last one has arrived.
class BillingBridge : public Component {
 public:
  Event<bool, const std::string&> Initialized;  // whether it can sell, or why not
  Event<const IAPPurchaseResult&> PurchaseFinished;
  Event<const Json&> ConsumeFinished;  // with what Consume was given
  Event<const std::string&> ConsumeFailed;

  virtual bool IsInitialized() const = 0;
  virtual void Init(const std::vector<std::string>& productIds) = 0;
  virtual void Buy(const std::string& productId) = 0;
  virtual void Consume(const Json& reply) = 0;  // what the game server has confirmed
  // What was paid for and not consumed, perhaps before a restart; none when there is nothing.
  virtual void FindOpenPurchase(Callback<const std::optional<IAPPurchaseResult>&> found) = 0;

 protected:
  void fail(const std::string& message) { PurchaseFinished({.response = 1, .errorMessage = message}); }
};

}  // namespace velmora
