#pragma once
#include <string>

#include "engine/action.h"

// What advertisers may know this device by. Start with MarketLinks for everything else about the device.
namespace velmora::Device {

// Answers in a later frame: the advertising id, and whether the player lets ads use it.
void requestAdvertisingId(Callback<const std::string&, bool> answer);

}  // namespace velmora::Device
