#pragma once
#include "features/shop/billing/billing_bridge.h"

namespace velmora {

// The bridge to the local stores, which don't tell what is open: the token of a purchase stays in the
// protected storage until it is consumed.
class NativeIAPManager : public BillingBridge {
 public:
  static NativeIAPManager& Instance() { return Stage::get().single<NativeIAPManager>("NativeIAPManager"); }
  // What the stores' result codes mean, in the player's language.
  static std::string ErrorMessage(std::string_view code);

  bool IsInitialized() const override { return initialized_; }
  void Init(const std::vector<std::string>& productIds) override;
  void Buy(const std::string& productId) override;
  void Consume(const Json& reply) override;
  void FindOpenPurchase(Callback<const std::optional<IAPPurchaseResult>&> found) override;

 private:
  void OnInitialized(const std::vector<PhoneStore::Product>& products);
  void OnInitializeFailed(PhoneStore::Fault fault);
  void OnPurchaseFinished(const PhoneStore::Purchase& purchase);
  void OnPurchaseFailed(PhoneStore::Fault fault);

  std::vector<PhoneStore::Product> products_;
  bool initialized_ = false;
};

}  // namespace velmora
