/*
 * Holds the identity of the build and of the device. SetMarket writes the market's name and both
 * links together, and IsLocalMarket judges by that name, so it answers for "direct" until
 * SetMarket has run. The language must be known before SetMarket, since it decides the download
 * link.
 */
#include "config/market_links.h"

#include "core/cipher/random_text.h"
#include "core/settings.h"
#include "engine/preferences.h"

namespace velmora::MarketLinks {

void SetMarket(StoreMarket market) {
  auto use = [](const char* name, const char* path) {
    MarketName = name;
    DownloadLink = ShareLink = Settings::link("redirect") + path;
  };
  // The worldwide stores count what their links bring; only Persian players are sent through the redirect.
  auto useTrackers = [&](const char* name, const char* persianPath) {
    // Sets both links to the redirect first; the lines below then replace the share link for
    // everyone and the download link for players who don't read Persian.
    use(name, persianPath);
    ShareLink = Settings::link("shareTracker");
    if (Localization::currentLanguage != Language::Fa) DownloadLink = Settings::link("downloadTracker");
  };
  switch (market) {
    case StoreMarket::Bazaar:
      return use("bazar", "/bazaar");
    case StoreMarket::Myket:
      return use("myket", "/myket");
    case StoreMarket::Iranapps:
      return use("iranapps", "/iranapps");
    // Shares Myket's name, and so counts as a local market as well.
    case StoreMarket::Parshub:
      return use("myket", "/parshub");
    case StoreMarket::Direct:
      return use("direct", "/direct");
    case StoreMarket::Ario:
      return use("ario", "/ario");
    case StoreMarket::Apple:
      return useTrackers("appstore", "/appstore");
    case StoreMarket::GooglePlay:
      return useTrackers("playstore", "/plastore");
    default:
      return use("direct", "/plastore");
  }
}

void DetectDevice() {
  PlatformName = "Android";
  DeviceModel = "Simulator";
}

bool IsLocalMarket() { return MarketName == "bazar" || MarketName == "myket" || MarketName == "iranapps"; }

std::string GetDeviceId() {
  constexpr auto kKey = "deviceIdentifier";
  // A native id is returned without being stored, so an id made here earlier stays in the
  // preferences.
  if (auto native = nativeDeviceId(); !native.empty()) return native;
  auto id = Preferences::getText(kKey);
  if (id.empty()) {
    // Made once, 32 hexadecimal digits, and stored at once so that the next call finds it.
    id = randomText(32, "0123456789abcdef");
    Preferences::setText(kKey, id);
  }
  return id;
}

}  // namespace velmora::MarketLinks
