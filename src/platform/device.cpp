/*
 * Gives the game an advertising id and tells whether a network interface is up. The id is drawn at
 * random at the first request, 32 hexadecimal digits, and read from the preferences after that.
 */
#include "platform/device.h"

#include <ifaddrs.h>
#include <net/if.h>

#include "core/cipher/random_text.h"
#include "core/main_thread.h"
#include "engine/preferences.h"

namespace velmora::Device {

void requestAdvertisingId(Callback<const std::string&, bool> answer) {
  constexpr auto kKey = "advertisingId";
  auto id = Preferences::getText(kKey);
  if (id.empty()) {
    id = randomText(32, "0123456789abcdef");
    Preferences::setText(kKey, id);
  }
  MainThread::post([answer, id] { answer(id, true); });
}

std::function<bool()> isOnline = [] {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return false;
  bool online = false;
  // One running interface with an address is enough; loopback doesn't count, as it leads nowhere
  // outside.
  for (const ifaddrs* at = first; at; at = at->ifa_next)
    online |= at->ifa_addr && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK);
  freeifaddrs(first);
  return online;
};

}  // namespace velmora::Device
