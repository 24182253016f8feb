/*
 * Maps a market to the bind action and package name of its store's program on Android. Each store
 * in the list gets the same setting "storeKey" as its public key, so a build carries the key of
 * the one store it is made for.
 */
#include "config/market_billing_info.h"

#include "core/settings.h"

namespace velmora {

MarketBillingInfo GetMarketBillingInfo(StoreMarket market) {
  auto store = [](const char* bindAction, const char* packageName) {
    return MarketBillingInfo{Settings::text("storeKey"), bindAction, packageName};
  };
  switch (market) {
    case StoreMarket::Bazaar:
      return store("ir.cafebazaar.pardakht.InAppBillingService.BIND", "com.farsitel.bazaar");
    case StoreMarket::Myket:
      return store("ir.mservices.market.InAppBillingService.BIND", "ir.mservices.market");
    case StoreMarket::Iranapps:
      return store("ir.tgbs.iranapps.billing.InAppBillingService.BIND", "ir.tgbs.android.iranapp");
    case StoreMarket::Parshub:
      return store("net.jhoobin.jhub.InAppBillingService.BIND", "net.jhoobin.jhub");
    case StoreMarket::Ario:
      return store("com.arioclub.android.sdk.iab.InAppBillingService.BIND", "com.arioclub.android");
    case StoreMarket::GooglePlay:
      return store("com.android.vending.billing.InAppBillingService.BIND", "com.android.vending");
    // Apple, Sibche, Direct and Unknown end here with three empty texts, which callers read as no
    // billing service.
    default:
      return {};
  }
}

}  // namespace velmora
