/*
 * Takes a purchase from the tap to the reward. For money, the server first opens a payment, the
 * store or a web page collects it, the server verifies a store's receipt, and only then does the
 * bridge consume the purchase. InitStore sends purchases left open through the same verification
 * before it calls `done`. The state of a money purchase lies in members, so one can run at a time,
 * and a set onPurchaseFailed_ marks it as running; succeed and fail end it. Coin purchases are
 * settled by a single request and carry their callbacks with them.
 */
#include "features/shop/payment/store_manager.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "config/analytics_event_tokens.h"
#include "config/request_names.h"
#include "config/server_flags.h"
#include "config/server_paths.h"
#include "core/cipher/base64.h"
#include "core/localization.h"
#include "features/shop/billing/native_iap_manager.h"
#include "features/shop/billing/prandel_iap_manager.h"
#include "features/shop/payment/direct_payment_popup.h"
#include "model/local_player.h"
#include "ui/bars/navbar_events.h"
#include "ui/link_popup.h"

namespace velmora {

namespace {

// The enum's number goes to the server and the reports, so the values of StoreMarket can't be
// reordered freely.
int gateway() { return static_cast<int>(AppConstants::market); }

void post(const char* path, const Form& form, const char* name, Reply success, Reply failure) {
  request(AppConstants::paymentBaseUrl + path, form, name, std::move(success), std::move(failure));
}

}  // namespace

// Null where payment is made on a web page. OnPaymentVerified and OnConsumeFinished don't check
// for it, as they are reached only after a bridge has reported a purchase.
BillingBridge* StoreManager::bridge() {
  if (AppConstants::market == StoreMarket::Direct) return nullptr;
  if (AppConstants::market == StoreMarket::GooglePlay) return &PrandelIAPManager::Instance();
  return &NativeIAPManager::Instance();
}

// ---- Setting the store up

void StoreManager::InitStore(const std::vector<ShopPackageRow>& offered, Action done) {
  offered_ = offered;
  onStoreInitialized_ = done.pinned();
  auto* store = bridge();
  if (!store) return SettleOpenPurchases();
  // Each time: the store may have got ready for a manager that went when the game began anew, and what it
  // sells and at which price changes with the day.
  store->Initialized = {this, &StoreManager::OnStoreInitialized};
  store->PurchaseFinished = {this, &StoreManager::OnPurchaseFinished};
  store->ConsumeFinished = {this, &StoreManager::OnConsumeFinished};
  store->ConsumeFailed = {this, &StoreManager::fail};
  std::vector<std::string> products;
  for (const auto& package : offered_)
    if (!package.uid.empty()) products.push_back(package.uid);
  // Comes after the callbacks are set, because a bridge may answer within this call: the native
  // one does so when its market has no package name.
  store->Init(products);
}

void StoreManager::OnStoreInitialized(bool, const std::string& message) {
  // The flag isn't needed, since IsInitialized tells the same. Success brings an empty message,
  // which wipes an earlier reason.
  whyClosed_ = message;
  SettleOpenPurchases();
}

// Repeats until the store has nothing open or a purchase fails. With A and B open, A is verified
// and consumed, its success callback comes back here for B, and the round after that calls `done`.
void StoreManager::SettleOpenPurchases() {
  auto* store = bridge();
  if (store && store->IsInitialized())
    store->FindOpenPurchase({this, &StoreManager::OnOpenPurchaseFound});
  else
    std::exchange(onStoreInitialized_, {})();
}

// It takes the usual way. The receipt says what it is, also when the shop doesn't offer that any more.
void StoreManager::OnOpenPurchaseFound(const std::optional<IAPPurchaseResult>& found) {
  // A purchase under way needs the members that are overwritten below. It doesn't lose the open
  // one: `done` is then usually its own call of Buy, which reports that purchase.
  if (!found || onPurchaseFailed_) return std::exchange(onStoreInitialized_, {})();  // or one is under way
  // Reset first, so that a product no longer offered leaves nothing but its uid. Its empty id
  // later keeps LogPurchaseRevenue from reporting a price.
  currentPackage_ = {};
  currentPackage_.uid = found->productId;
  const auto package = std::ranges::find(offered_, found->productId, &ShopPackageRow::uid);
  if (package != offered_.end()) currentPackage_ = *package;
  // The id of an earlier payment would otherwise be logged with this purchase.
  paymentId_.clear();
  onPurchaseSucceeded_ = {this, [](StoreManager& self) {
                            NavbarEvents::OnUpdateView();
                            self.SettleOpenPurchases();  // there may be more
                          }};
  // Doesn't look for more: the failed purchase is still open and would be found again without end.
  onPurchaseFailed_ = {this, [](StoreManager& self) { std::exchange(self.onStoreInitialized_, {})(); }};
  OnPurchaseFinished(*found);
}

// ---- For money

void StoreManager::LaunchPurchaseFlow(const ShopPackageRow& package, Succeeded onSuccess, Failed onFailure) {
  // Set before the first event, which reads the package from here. That event goes without a
  // payment id, since the server hasn't given one yet.
  currentPackage_ = package;
  onPurchaseSucceeded_ = onSuccess.pinned();
  onPurchaseFailed_ = onFailure.pinned();
  LogPurchaseEvent("initPayment", false);
  post(ServerPaths::paymentsInit,
       {{"payment_gateway", gateway()}, {"package_id", package.id}, {"direct_source_app_id", "1"}},
       RequestNames::requestPurchaseInitialization,
       {this, [](StoreManager& self, const Json& reply) { self.OnPaymentInitialized(reply["data"]); }},
       {this, [](StoreManager& self, const Json& reply) { self.fail(LinkPopup::MessageOf(reply)); }});
}

void StoreManager::OnPaymentInitialized(const Json& data) {
  if (!alive()) return;  // a late reply: the game has begun anew, and nothing is paid yet
  paymentId_ = data["payment_id"].toText("");
  LogPurchaseEvent("SuccessInitPayment");
  if (auto* store = bridge()) {
    // Checks for a ready store itself, because InitStore calls it also when setting up has failed;
    // whyClosed_ then holds the message for the player.
    const Action buy{this, [store](StoreManager& self) {
                       if (!store->IsInitialized()) return self.fail(self.whyClosed_);
                       store->Buy(self.currentPackage_.uid);
                     }};
    return store->IsInitialized() ? buy() : InitStore(offered_, buy);  // the shop opened without a connection
  }
  const std::string page = data["pay_url"].toText("");
  if (page.empty()) return take(data);  // nothing is left to pay
  DirectPaymentPopup::Open(currentPackage_, page, {this, &StoreManager::take}, {this, &StoreManager::fail});
}

void StoreManager::OnPurchaseFinished(const IAPPurchaseResult& result) {
  if (result.response != 0) return fail(result.errorMessage);
  std::string token = result.GetPurchaseToken();
  if (token.empty()) return fail(Localization::GetText("NativeIAP_Error_Missing_Token"));
  // Google Play's receipt goes out as it is, the token of the other stores in Base64.
  if (AppConstants::market != StoreMarket::GooglePlay) token = Base64::encode(token);
  // Taken from the result and not from currentPackage_, as Buy may have reported a purchase that
  // was open before.
  paidProduct_ = result.productId;
  post(ServerPaths::paymentsVerify,
       {{"package_id", currentPackage_.id},
        {"payment_gateway", gateway()},
        {"receipt", token},
        {"status", "OK"}},
       RequestNames::verifyPayment, {this, &StoreManager::OnPaymentVerified},
       {this, &StoreManager::OnPaymentVerificationFailed});
}

void StoreManager::OnPaymentVerified(const Json& reply) {
  LogPurchaseEvent("SuccessCallbackPayment");
  // Applied before consuming, after which the bridge no longer reports the purchase. The bridge
  // hands the whole reply back to OnConsumeFinished.
  IAPVerificationResult(reply["data"]).Apply();
  bridge()->Consume(reply);
}

// The purchase stays open, and its receipt is sent again when the shop opens next.
void StoreManager::OnPaymentVerificationFailed(const Json& reply) {
  LogPurchaseEvent("failedPayment");
  LogPurchaseRevenue(false);
  fail(LinkPopup::MessageOf(reply));
}

// An earlier purchase may have been open: then the player has yet to pay for what they want now.
void StoreManager::OnConsumeFinished(const Json& reply) {
  // If the player wants B while A was open, Buy reports A first. Once A is consumed, the two
  // differ, so the view is updated and B is bought, with the callbacks still waiting for it.
  if (paidProduct_ == currentPackage_.uid) return succeed(reply["data"]);
  NavbarEvents::OnUpdateView();
  bridge()->Buy(currentPackage_.uid);
}

// The way without a bridge: what the page or the server grants is applied at once, as there is no
// receipt to verify and nothing to consume.
void StoreManager::take(const Json& granted) {
  IAPVerificationResult(granted).Apply();
  succeed(granted);
}

void StoreManager::succeed(const Json& granted) {
  AnalyticsManager::LogMilestone("FirstPurchase", true);
  LogPurchaseEvent("SuccessPayment");
  LogPurchaseRevenue(true);
  // Cleared before the success callback runs. That may look for the next open purchase at once,
  // and OnOpenPurchaseFound would take a set callback for a purchase under way.
  onPurchaseFailed_ = {};
  // The member is emptied before the call, so a new purchase started inside it can set its own
  // callback.
  std::exchange(onPurchaseSucceeded_, {})(IAPVerificationResult(granted));
}

void StoreManager::fail(const std::string& message) {
  NavbarEvents::OnUpdateView();  // a purchase that the store couldn't close has brought something all the
                                 // same
  onPurchaseSucceeded_ = {};
  std::exchange(onPurchaseFailed_, {})(message);
}

// ---- For coins

void StoreManager::PurchaseItemByCoin(const ShopPackageRow& package, Succeeded onSuccess, Failed onFailure) {
  currentPackage_ = package;
  LogPurchaseEvent("initPayment", false);
  // Names the package and the coins held: "buy 7 with 300" is the same text for a repeated tap,
  // but another one as soon as the coins have changed.
  const std::string tap =
      "buy " + package.id + " with " + std::to_string(LocalPlayer::GetInstance().coin->amount);
  Form form{{"payment_gateway", gateway()}, {"package_id", package.id}, {"request_id", requestId(tap)}};
  if (AppConstants::market == StoreMarket::Direct) form.add("direct_source_app_id", "1");
  auto bought = [onSuccess = onSuccess.pinned()](StoreManager& self, const Json& reply) {
    // Stored before the event below, which adds it to the report.
    self.paymentId_ = reply["data"]["payment_id"].toText("");
    self.LogPurchaseEvent("SuccessInitPayment");
    const PurchaseByCoinResults result(reply["data"]);
    result.Apply();
    onSuccess(result);
  };
  post(ServerPaths::paymentsInit, form, RequestNames::requestPurchaseInitialization, {this, bought},
       [onFailure = onFailure.pinned()](const Json& reply) { onFailure(LinkPopup::MessageOf(reply)); });
}

// ---- Reports

void StoreManager::LogPurchaseEvent(const std::string& name, bool withPayment) const {
  // The player is read when the event is logged. SuccessCallbackPayment therefore shows the coins
  // before the purchase is applied, and SuccessPayment those after it.
  const auto& player = LocalPlayer::GetInstance();
  Form form{{"PlayerId", player.id},
            {"PlayerLvl", player.level},
            {"Price", AmountText(currentPackage_.discountedPrice)},
            {"PackageType", currentPackage_.type},
            {"PackageBundleID", currentPackage_.uid},
            {"PackageID", currentPackage_.id},
            {"Amount", currentPackage_.title},
            {"CoinStock", player.coin->amount},
            {"Gateway", gateway()}};
  if (withPayment) form.add("PaymentID", paymentId_);
  AnalyticsManager::LogParamedEvent(name, form);
}

void StoreManager::LogPurchaseRevenue(bool success) const {
  if (currentPackage_.id.empty()) return;  // nobody knows the price any more
  // A failed purchase is reported with its full price too; only the name tells it apart. One
  // report needs the token that belongs to the name, the other takes the name itself.
  const char* name = success ? "PurchaseSuccess" : "PurchaseFail";
  const double price = currentPackage_.discountedPrice;
  AnalyticsManager::LogAttributionRevenueEvent(AnalyticsEventTokens::get(name), price,
                                               ServerFlags::currencyCode, paymentId_);
  AnalyticsManager::LogMetricsRevenueEvent(name, price, ServerFlags::currencyCode, paymentId_);
}

}  // namespace velmora
