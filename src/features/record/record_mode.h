#pragma once
#include "config/app_constants.h"
#include "ui/pages.h"

namespace velmora {

// Games without it show statistics in its place.
inline bool hasRecordMode() { return !AppConstants::recordTabShowsStatistics && Pages::Exists(Page::Record); }

}  // namespace velmora
