/*
 * Gives the stored options their first values without touching those a player already has, and
 * moves the counters on.
 */
#include "config/local_prefs.h"

#include "core/utils.h"
#include "engine/preferences.h"

namespace velmora::LocalPrefs {

namespace {

void setFirst(const char* key, int64_t value) {
  if (!Preferences::has(key)) Preferences::setInt(key, value);
}

void increment(const char* key) { Preferences::setInt(key, Preferences::getInt(key) + 1); }

}  // namespace

void InitDefaults() {
  if (!Preferences::has("receiveChatMessagesOption"))
    Preferences::setText("receiveChatMessagesOption", "everyone");
  setFirst("minimalNotife", 1);
  // Stops counting at 10: a stored 9 still becomes 10, and 10 no longer passes the test.
  if (Preferences::getInt("appLaunchedCounter") <= 9) increment("appLaunchedCounter");
  setFirst("invitePopupCounter", 1);
  setFirst("socialPopupCounter", 1);
  setFirst("shouldShowSocialPopup", 1);
  // Written once, so it keeps the time of the first start.
  setFirst("timeOnFirstEnterance", Utils::UtcNowSeconds());
}

void IncrementPopupCounters() {
  increment("invitePopupCounter");
  increment("socialPopupCounter");
}

}  // namespace velmora::LocalPrefs
