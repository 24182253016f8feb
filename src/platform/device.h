#pragma once
#include <functional>
#include <string>

#include "engine/action.h"

// What advertisers may know this device by. Start with MarketLinks for everything else about the device.
namespace velmora::Device {

// Answers in a later frame: the advertising id, and whether the player lets ads use it.
void requestAdvertisingId(Callback<const std::string&, bool> answer);

// Whether the phone could start another app, by its package name. A desktop has none; tests change it.
inline std::function<bool(const std::string& package)> isInstalled = [](const std::string&) { return false; };

}  // namespace velmora::Device
