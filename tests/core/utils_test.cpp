#include "core/utils.h"

#include <gtest/gtest.h>

#include "core/clock.h"
#include "core/localization.h"
#include "core/utf16.h"

using namespace velmora;

namespace {

// A device in Dubai or elsewhere whose clock stands still, with an Arabic, English and Persian word for each unit.
class UtilsTest : public testing::Test {
 protected:
  ~UtilsTest() override {
    Clock::release();
    Localization::currentLanguage = Language::Ar;
    Utils::serverTimeOffset = 16200;
  }
  static void holdAt(int64_t unixSeconds, const char* zone) { Clock::hold(unixSeconds * 1000, zone); }
};

constexpr int64_t kWednesday = 1795564800;  // 2026-11-25 00:00 UTC

}  // namespace
