#pragma once
#include <cstdint>
#include <string>

// The program's one source of time. Tests hold it and move it themselves; nothing else asks the system.
namespace velmora::Clock {

int64_t unixMilliseconds();    // the device's UTC clock
int64_t deviceMilliseconds();  // also after `runFrom`
inline int64_t unixSeconds() { return unixMilliseconds() / 1000; }
double sinceStart();                  // seconds of real time, going on while the game is paused
int64_t millisecondsSinceBoot();      // of the device, its sleep included
double frame();                       // duration of the current frame in seconds
std::string zone();                   // the device's time zone, such as "Asia/Dubai"
int zoneOffset(int64_t unixSeconds);  // seconds east of UTC at that moment in that zone

void beginFrame(double seconds);  // called by the frame loop
// For a server, whose plans count on it: from here on the time goes on evenly from that one, also while the
// device sleeps, and whatever becomes of its clock.
void runFrom(int64_t unixMilliseconds);

// For tests: from here on time moves only by advance().
void hold(int64_t unixMilliseconds, std::string zone);
bool held();
void advance(double seconds);
void release();

}  // namespace velmora::Clock
