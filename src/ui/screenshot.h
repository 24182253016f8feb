#pragma once
#include <string>

#include "engine/component.h"

namespace velmora::Screenshot {

std::string NewFile();  // a path named by the time, as a person would find it

// The whole screen as a PNG file, to be shared, after so many seconds; `done` hears whether that worked. Only
// the latest such file stays on the device. Nothing happens any more when the host is gone by then.
void CaptureScreenshot(Component& host, float waitSeconds, const std::string& path, Callback<bool> done);

}  // namespace velmora::Screenshot
