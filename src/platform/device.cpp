#include "platform/device.h"

#include "core/main_thread.h"
#include "core/random_text.h"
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

}  // namespace velmora::Device
