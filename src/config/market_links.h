#pragma once
#include <functional>
#include <string>

#include "config/app_constants.h"

// The store that this build was made for, as the game server and the players' friends know it, and the
// device.
namespace velmora::MarketLinks {

inline std::string PlatformName;           // "Android" or "iOS"
inline std::string DeviceModel;            // "Simulator" on a desktop
inline std::string MarketName = "direct";  // the store's name at the game server
inline std::string DownloadLink;           // in update prompts and invitations
inline std::string ShareLink;              // with shared questions and tournaments

void SetMarket(StoreMarket market);  // name and links
void DetectDevice();
inline constexpr bool IsEnabled() { return true; }
bool IsLocalMarket();
// The same at every start of this installation, and no other's.
std::string GetDeviceId();
// What the phone itself calls it, where it can be asked; goes before ours unless it is empty. Set at
// start-up.
inline std::function<std::string()> nativeDeviceId = [] { return std::string(); };
inline constexpr int GetAndroidSdkLevel() { return 33; }  // what a present phone would say

}  // namespace velmora::MarketLinks
