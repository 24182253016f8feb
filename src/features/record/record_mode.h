#pragma once
#include "config/app_constants.h"

namespace velmora {

// Games without it show statistics in its place.
inline bool hasRecordMode() { return !AppConstants::recordTabShowsStatistics; }

}  // namespace velmora
