/*
 * Asks findPlugin for a set of callbacks at construction and answers from them later; where a
 * callback is not there, the caller gets empty strings instead of a failed call.
 */
#include "app/native_identity.h"

#include "core/log.h"

namespace velmora {

void NativeIdentityBridge::SetupNativePlugin() {
  if (!findPlugin) return;
  try {
    plugin_ = findPlugin();
  } catch (const std::exception&) {
    Log::warning("this phone has no identity plug-in");
  }
}

std::string NativeIdentityBridge::GetUniqueIdentifier() const {
  return plugin_.getUniqueIdentifier ? plugin_.getUniqueIdentifier() : "";
}

std::array<std::string, 2> NativeIdentityBridge::LoadJwtTokens() {
  if (plugin_.loadJwtTokens) tokens_ = plugin_.loadJwtTokens();
  return tokens_;
}

}  // namespace velmora
