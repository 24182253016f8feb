/*
 * Sells the products of a store that can list open purchases itself, so nothing is written to the
 * device here. pendingProduct_ holds the purchase being dealt with: FindOpenPurchase or
 * ProcessPurchase sets it, Buy hands it out again while it is set, and Consume empties it. Consume
 * also notes the token in consumed_, which keeps FindOpenPurchase from reporting a purchase again
 * that the store still lists after it was used.
 */
#include "features/shop/billing/prandel_iap_manager.h"

#include <algorithm>

#include "core/localization.h"

namespace velmora {

namespace {

using PhoneStore::Fault;
using PhoneStore::Product;
using PhoneStore::Purchase;

IAPPurchaseResult resultOf(const Purchase& purchase) {
  return {.receipt = purchase.receipt(), .productId = purchase.product};
}

const char* whyClosed(Fault fault) {
  switch (fault) {
    case Fault::NotAvailable:
      return "Prandel_Init_Error_PurchasingUnavailable";
    case Fault::UnknownGame:
      return "Prandel_Init_Error_AppNotKnown";
    default:
      return "Prandel_Init_Error_Unknown";
  }
}

// Returns a localization key, not the text. Faults without a case of their own, as UnknownGame,
// get the unknown error.
const char* whyNotSold(Fault fault) {
  switch (fault) {
    case Fault::Cancelled:
      return "Prandel_Purchase_Error_UserCancelled";
    case Fault::NotAvailable:
      return "Prandel_Purchase_Error_PurchasingUnavailable";
    case Fault::NotForSale:
      return "Prandel_Purchase_Error_ProductUnavailable";
    case Fault::FalseSignature:
      return "Prandel_Purchase_Error_SignatureInvalid";
    case Fault::Declined:
      return "Prandel_Purchase_Error_PaymentDeclined";
    case Fault::BoughtBefore:
      return "Prandel_Purchase_Error_DuplicateTransaction";
    default:
      return "Prandel_Purchase_Error_Unknown";
  }
}

}  // namespace

void PrandelIAPManager::Init(const std::vector<std::string>& productIds) {
  // The ids are copied into the callback, since the caller's list may be gone when the store
  // answers.
  auto wanted = [productIds](PrandelIAPManager& self, std::vector<Product> products) {
    // Leaves what is both wanted and sold: with a and b wanted and b and c sold, only b stays.
    std::erase_if(products, [&](const Product& one) { return !std::ranges::count(productIds, one.id); });
    self.OnInitialized(products);
  };
  PhoneStore::products({this, wanted}, {this, &PrandelIAPManager::OnInitializeFailed});
}

void PrandelIAPManager::OnInitialized(const std::vector<Product>& products) {
  products_ = products;
  // An empty list is reported as a failure, in step with IsInitialized, which goes by products_
  // too.
  const bool any = !products.empty();
  Initialized(any, any ? "" : Localization::GetText("Prandel_Init_Error_NoProductsAvailable"));
}

void PrandelIAPManager::OnInitializeFailed(Fault fault) {
  products_.clear();
  Initialized(false, Localization::GetText(whyClosed(fault)));
}

void PrandelIAPManager::FindOpenPurchase(Callback<const std::optional<IAPPurchaseResult>&> found) {
  auto take = [found](PrandelIAPManager& self, const std::vector<Purchase>& open) {
    self.pendingProduct_.reset();
    // If A is consumed already and the store lists A, B and C, A is confirmed once more, B becomes
    // pending, and C waits for a later call.
    for (const Purchase& one : open) {
      if (std::ranges::count(self.consumed_, one.token))
        PhoneStore::confirm(one.token, {}, {});
      else if (!self.pendingProduct_)
        self.pendingProduct_ = one;
    }
    found(self.pendingProduct_ ? std::optional(resultOf(*self.pendingProduct_)) : std::nullopt);
  };
  // A store that can't answer counts as one with nothing open; pendingProduct_ then stays as it
  // was.
  PhoneStore::openPurchases({this, take}, [found] { found({}); });
}

void PrandelIAPManager::Buy(const std::string& productId) {
  if (pendingProduct_) return PurchaseFinished(resultOf(*pendingProduct_));
  if (!IsInitialized()) return OnPurchaseFailed(Fault::Unknown);
  const auto product = std::ranges::find(products_, productId, &Product::id);
  if (product == products_.end()) return OnPurchaseFailed(Fault::NotAvailable);
  PhoneStore::buy(*product, {this, &PrandelIAPManager::ProcessPurchase},
                  {this, &PrandelIAPManager::OnPurchaseFailed});
}

void PrandelIAPManager::ProcessPurchase(const Purchase& purchase) {
  // Kept until Consume. If the server doesn't accept the receipt now, the next Buy reports this
  // purchase again instead of charging for another.
  pendingProduct_ = purchase;
  PurchaseFinished(resultOf(purchase));
}

void PrandelIAPManager::OnPurchaseFailed(Fault fault) { fail(Localization::GetText(whyNotSold(fault))); }

// Nobody waits for the store to hear of it. If it doesn't, it is told again when the shop opens next.
void PrandelIAPManager::Consume(const Json& reply) {
  // Emptied before ConsumeFinished runs, whose listener may call Buy at once: a purchase still
  // pending would be reported a second time.
  if (const auto purchase = std::exchange(pendingProduct_, {})) {
    consumed_.push_back(purchase->token);
    PhoneStore::confirm(purchase->token, {}, {});
  }
  ConsumeFinished(reply);
}

}  // namespace velmora
