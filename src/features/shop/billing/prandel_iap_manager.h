/*
 * Holds what lasts between the steps of a purchase: what can be bought, the purchase that waits to
 * be consumed, and the tokens already used.
 */
#pragma once
#include "features/shop/billing/billing_bridge.h"

namespace velmora {

// The bridge to the worldwide store. The store itself knows which purchases are open.
class PrandelIAPManager : public BillingBridge {
 public:
  static PrandelIAPManager& Instance() { return Stage::get().single<PrandelIAPManager>("PrandelIAPManager"); }

  // There is no flag of its own: a store that sells none of the wanted products isn't initialized.
  bool IsInitialized() const override { return !products_.empty(); }
  void Init(const std::vector<std::string>& productIds) override;
  void Buy(const std::string& productId) override;
  void Consume(const Json& reply) override;
  void FindOpenPurchase(Callback<const std::optional<IAPPurchaseResult>&> found) override;

 private:
  void OnInitialized(const std::vector<PhoneStore::Product>& products);
  void OnInitializeFailed(PhoneStore::Fault fault);
  void ProcessPurchase(const PhoneStore::Purchase& purchase);
  void OnPurchaseFailed(PhoneStore::Fault fault);

  std::vector<PhoneStore::Product> products_;
  // While it is set, Buy reports it instead of asking the store.
  std::optional<PhoneStore::Purchase> pendingProduct_;
  std::vector<std::string> consumed_;  // in this run
};

}  // namespace velmora
