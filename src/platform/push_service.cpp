/*
 * Answers for the push service where no phone supplies one; get decides at each call, so use takes
 * effect from the next call on.
 */
#include "platform/push_service.h"

#include "config/market_links.h"
#include "core/cipher/digest.h"
#include "core/main_thread.h"

namespace velmora {

namespace {
PushService* chosen = nullptr;
}

void PushService::checkDependencies(Callback<bool> available) {
  MainThread::post([available] { available(true); });
}

void PushService::listen(Callback<const std::string&> token, Callback<const PushMessage&>) {
  // A digest of the device id, so the same id gives the same token.
  MainThread::post([token] { token(Digest::sha256("push " + MarketLinks::GetDeviceId())); });
}

PushService& PushService::get() {
  static PushService desktop;
  return chosen ? *chosen : desktop;
}

void PushService::use(PushService* service) { chosen = service; }

}  // namespace velmora
