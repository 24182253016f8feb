#pragma once
#include <optional>
#include <string>
#include <vector>

#include "features/shop/billing/billing_bridge.h"
#include "features/shop/payment/purchase_result.h"
#include "model/shop_package_row.h"

namespace velmora {

// Carries a purchase from the player's tap to what it brings. For money the game server opens a payment, the
// store of the build's market takes the money (or a web page does), the server verifies the receipt, and only
// then is the purchase consumed. What costs coins takes one request.
//
// The player has what the server grants as soon as it says so, whatever becomes of the screen that asked. The
// callbacks are for telling: one of them runs, or none when the player has left the web page.
class StoreManager : public Component {
 public:
  using Succeeded = Callback<const IAPVerificationResult&>;
  using Failed = Callback<const std::string&>;

  static StoreManager& Instance() { return Stage::get().single<StoreManager>("StoreManager"); }

  // Makes the store ready for what the shop offers. Purchases that were paid for and never arrived do so now.
  // `done` runs in any case: when there is no store, a purchase tells.
  void InitStore(const std::vector<ShopPackageRow>& offered, Action done);
  void LaunchPurchaseFlow(const ShopPackageRow& package, Succeeded onSuccess, Failed onFailure);
  void PurchaseItemByCoin(const ShopPackageRow& package, Succeeded onSuccess, Failed onFailure);

 private:
  static BillingBridge* bridge();  // none where a web page takes the money

  void OnStoreInitialized(bool success, const std::string& message);
  void SettleOpenPurchases();
  void OnOpenPurchaseFound(const std::optional<IAPPurchaseResult>& found);

  void OnPaymentInitialized(const Json& data);
  void OnPurchaseFinished(const IAPPurchaseResult& result);
  void OnPaymentVerified(const Json& reply);
  void OnPaymentVerificationFailed(const Json& reply);
  void OnConsumeFinished(const Json& reply);
  void take(const Json& granted);
  void succeed(const Json& granted);
  void fail(const std::string& message);

  void LogPurchaseEvent(const std::string& name, bool withPayment = true) const;
  void LogPurchaseRevenue(bool success) const;

  std::vector<ShopPackageRow> offered_;
  ShopPackageRow currentPackage_;  // of the purchase under way, or the last one
  std::string paymentId_;
  std::string paidProduct_;  // what the store has last taken money for
  Succeeded onPurchaseSucceeded_;
  Failed onPurchaseFailed_;
  Action onStoreInitialized_;
  std::string whyClosed_;  // the store, when it couldn't get ready
};

}  // namespace velmora
