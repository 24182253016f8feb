/*
 * Tells the time from one of three sources: the system's clocks, a start given to runFrom that the
 * boot clock carries on, or a held moment that advance() moves. Holding wins over runFrom. The
 * times are atomics, while the zone's name and rules belong together and are guarded by zoneLock.
 */
#include "core/clock.h"

#include <time.h>
#include <unicode/timezone.h>

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>

namespace velmora::Clock {
namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point kStart = Steady::now();

std::atomic<bool> isHeld = false;
std::atomic<int64_t> heldSince = 0;  // Unix milliseconds when the clock was held
std::atomic<int64_t> moved = 0;      // microseconds, by advance(), which a running clock follows too
std::atomic<int64_t> bootedAt = 0;   // Unix milliseconds, for a clock that runs by itself
double frameSeconds = 0;

std::mutex zoneLock;
std::string zoneName;
std::unique_ptr<icu::TimeZone> zoneRules;

void setZone(std::unique_ptr<icu::TimeZone> rules) {
  icu::UnicodeString id;
  rules->getID(id);
  zoneName.clear();
  id.toUTF8String(zoneName);
  zoneRules = std::move(rules);
}

// The caller must hold zoneLock. The device's zone is looked up once and then kept until hold() or
// release().
void needZone() {
  if (!zoneRules) setZone(std::unique_ptr<icu::TimeZone>(icu::TimeZone::createDefault()));
}

}  // namespace

int64_t unixMilliseconds() {
  if (!isHeld && bootedAt) return bootedAt + millisecondsSinceBoot() + moved / 1000;
  return deviceMilliseconds();
}

int64_t deviceMilliseconds() {
  if (isHeld) return heldSince + moved / 1000;
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + moved / 1000;
}

double sinceStart() {
  if (isHeld) return static_cast<double>(moved) / 1e6;
  return std::chrono::duration<double>(Steady::now() - kStart).count();
}

int64_t millisecondsSinceBoot() {
  if (isHeld) return moved / 1000;
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec * 1000 + time.tv_nsec / 1000000;
}

double frame() { return frameSeconds; }
void beginFrame(double seconds) { frameSeconds = seconds; }
// Stores when the device would have booted by the given clock: 1000000 given 400000 ms after boot
// stores 600000, and 5000 ms later unixMilliseconds() tells 1005000.
void runFrom(int64_t unixMilliseconds) { bootedAt = unixMilliseconds - millisecondsSinceBoot(); }

std::string zone() {
  std::lock_guard lock(zoneLock);
  needZone();
  return zoneName;
}

int zoneOffset(int64_t unixSeconds) {
  std::lock_guard lock(zoneLock);
  needZone();
  int32_t raw = 0, summer = 0;
  UErrorCode error = U_ZERO_ERROR;
  // ICU counts in milliseconds, and false says that the moment is UTC. Standard and summer offsets
  // of 3600000 each make 7200 seconds.
  zoneRules->getOffset(static_cast<double>(unixSeconds) * 1000, false, raw, summer, error);
  return U_FAILURE(error) ? 0 : (raw + summer) / 1000;
}

void hold(int64_t unixMilliseconds, std::string zone) {
  std::lock_guard lock(zoneLock);
  setZone(std::unique_ptr<icu::TimeZone>(icu::TimeZone::createTimeZone(icu::UnicodeString::fromUTF8(zone))));
  heldSince = unixMilliseconds;
  moved = 0;
  // Set last, so that a thread that sees the clock held also finds its new start.
  isHeld = true;
}

bool held() { return isHeld; }
// Half a microsecond is added because the cast cuts off: 15999.9999 becomes 16000, not 15999.
void advance(double seconds) { moved += static_cast<int64_t>(seconds * 1e6 + 0.5); }

void release() {
  std::lock_guard lock(zoneLock);
  isHeld = false;
  moved = bootedAt = 0;
  zoneRules.reset();
}

}  // namespace velmora::Clock
