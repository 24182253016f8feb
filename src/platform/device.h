#pragma once
#include <functional>
#include <string>

#include "engine/action.h"

// What a phone knows of itself, but for its names: those are MarketLinks'.
namespace velmora::Device {

// Answers in a later frame: the advertising id, and whether the player lets ads use it.
void requestAdvertisingId(Callback<const std::string&, bool> answer);

// Whether the phone could start another app, by its package name. A desktop has none; tests change it.
inline std::function<bool(const std::string& package)> isInstalled = [](const std::string&) { return false; };

// Whether there is a way to the network at all. Tests change it.
extern std::function<bool()> isOnline;

}  // namespace velmora::Device
