/*
 * Finds the token of a purchase, given directly or nested in the receipt as JSON text within JSON.
 */
#include "features/shop/billing/iap_purchase_result.h"

#include "config/market_links.h"
#include "core/json.h"

namespace velmora {

namespace {

// Text that doesn't parse becomes an empty Json, so a broken receipt ends in an empty token.
Json inside(const Json& text) { return Json::parse(text.toText("")).value_or(Json()); }

}  // namespace

std::string IAPPurchaseResult::GetPurchaseToken() const {
  if (!purchaseToken.empty()) return purchaseToken;
  const Json payload = inside(receipt)["Payload"];
  if (MarketLinks::PlatformName != "Android") return payload.toText("");
  return inside(inside(payload)["json"])["purchaseToken"].toText("");
}

}  // namespace velmora
