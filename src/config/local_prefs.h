#pragma once

// The options and counters that must have a value before any screen reads them.
namespace velmora::LocalPrefs {

void InitDefaults();            // once at each start
void IncrementPopupCounters();  // each time a round has been played

}  // namespace velmora::LocalPrefs
