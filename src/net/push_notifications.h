#pragma once

namespace velmora::PushNotifications {

// Registers this device at the game server for push messages, and counts those that brought the player into
// the game. Once at each start.
void Initialize();

}  // namespace velmora::PushNotifications
