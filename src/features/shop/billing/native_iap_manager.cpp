/*
 * Sells the products of a phone store and keeps a finished purchase in the protected storage until
 * the store has confirmed it. Buy looks there first and reports a stored purchase as finished
 * instead of starting another, so one record is enough. Consume takes its token from the same
 * record and clears it once the store agrees. Outcomes leave through the bridge's callbacks, some
 * of them before the call that caused them has returned.
 */
#include "features/shop/billing/native_iap_manager.h"

#include <algorithm>
#include <map>

#include "config/market_billing_info.h"
#include "core/localization.h"
#include "platform/protected_storage.h"

namespace velmora {

namespace {

using PhoneStore::Fault;
using PhoneStore::Product;
using PhoneStore::Purchase;

constexpr const char* kKept = "openPurchase";

// There is one record, so a new purchase replaces the last. Writing an empty Purchase clears it,
// since kept() takes an empty token for none.
void keep(const Purchase& purchase) {
  ProtectedStorage::write(kKept,
                          Json::object({{"product", purchase.product}, {"token", purchase.token}}).dump());
}

std::optional<IAPPurchaseResult> kept() {
  // Text that can't be parsed becomes an empty Json, whose token reads as "", so it counts as no
  // open purchase.
  const Json purchase = Json::parse(ProtectedStorage::read(kKept)).value_or(Json());
  const std::string token = purchase["token"].toText("");
  if (token.empty()) return {};
  return IAPPurchaseResult{.purchaseToken = token, .productId = purchase["product"].toText("")};
}

std::string messageOf(Fault fault) {
  return NativeIAPManager::ErrorMessage(std::to_string(static_cast<int>(fault)));
}

}  // namespace

std::string NativeIAPManager::ErrorMessage(std::string_view code) {
  // Keys are compared as text. A number that isn't here, as 2 or -1006, gives the unknown error.
  static const std::map<std::string_view, const char*> kMessages = {
      {"-1001", "NativeIAP_Error_Remote_Exception"},
      {"-1002", "NativeIAP_Error_Bad_Response"},
      {"-1003", "NativeIAP_Error_Signature_Verification_Error"},
      {"-1004", "NativeIAP_Error_Intent_Sending_Failed"},
      {"-1005", "NativeIAP_Error_User_Cancelled"},
      {"-1007", "NativeIAP_Error_Missing_Token"},
      {"-1009", "NativeIAP_Error_Subscription_Not_Available"},
      {"-1010", "NativeIAP_Error_Invalid_Consumption"},
      {"1", "NativeIAP_Error_User_Cancelled"},
      {"3", "NativeIAP_Error_Billing_Unavailable"},
      {"4", "NativeIAP_Error_Item_Unavailable"},
      {"5", "NativeIAP_Error_Developer_Error"},
      {"6", "NativeIAP_Error_Result_Error"},
      {"7", "NativeIAP_Error_Item_Already_Owned"},
      {"8", "NativeIAP_Error_Item_Not_Owned"},
      {"2001", "NativeIAP_Error_Not_Initialized"}};
  const auto found = kMessages.find(code);
  return Localization::GetText(found == kMessages.end() ? "NativeIAP_Error_Unknown" : found->second);
}

void NativeIAPManager::Init(const std::vector<std::string>&) {
  if (GetMarketBillingInfo(AppConstants::market).packageName.empty())
    return OnInitializeFailed(Fault::NotAvailable);
  PhoneStore::products({this, &NativeIAPManager::OnInitialized},
                       {this, &NativeIAPManager::OnInitializeFailed});
}

void NativeIAPManager::OnInitialized(const std::vector<Product>& products) {
  products_ = products;
  initialized_ = true;
  Initialized(true, "");
}

void NativeIAPManager::OnInitializeFailed(Fault fault) {
  // The old products_ stay, but Buy doesn't reach them while this is false.
  initialized_ = false;
  Initialized(false, messageOf(fault));
}

void NativeIAPManager::FindOpenPurchase(Callback<const std::optional<IAPPurchaseResult>&> found) {
  found(kept());
}

void NativeIAPManager::Buy(const std::string& productId) {
  // Comes before the check for a ready store, and may report another product than productId;
  // StoreManager compares the two after consuming.
  if (const auto open = kept()) return PurchaseFinished(*open);
  if (!initialized_) return fail(ErrorMessage("2001"));
  const auto product = std::ranges::find(products_, productId, &Product::id);
  if (product == products_.end()) return OnPurchaseFailed(Fault::NotForSale);
  PhoneStore::buy(*product, {this, &NativeIAPManager::OnPurchaseFinished},
                  {this, &NativeIAPManager::OnPurchaseFailed});
}

void NativeIAPManager::OnPurchaseFinished(const Purchase& purchase) {
  // Stored before anyone hears of it: the listener's way leads to Consume, which reads the token
  // from the storage.
  keep(purchase);
  PurchaseFinished({.purchaseToken = purchase.token, .productId = purchase.product});
}

void NativeIAPManager::OnPurchaseFailed(Fault fault) { fail(messageOf(fault)); }

void NativeIAPManager::Consume(const Json& reply) {
  const auto open = kept();
  if (!open) return ConsumeFinished(reply);
  PhoneStore::confirm(open->purchaseToken,
                      {this,
                       [reply](NativeIAPManager& self) {
                         // Cleared before ConsumeFinished, whose listener may call Buy at once and
                         // would get the same purchase again. If the store refuses, the record
                         // stays.
                         keep({});
                         self.ConsumeFinished(reply);
                       }},
                      {this, [](NativeIAPManager& self) { self.ConsumeFailed(ErrorMessage("-1010")); }});
}

}  // namespace velmora
