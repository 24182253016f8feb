#pragma once
#include "core/json.h"

// The outside services that count what players do. A desktop has none: each of them is a file in the data folder, one
// event a line.
namespace velmora::AnalyticsServices {

enum class Service { Events, Metrics, Attribution };

void report(Service service, const Json& event);

}  // namespace velmora::AnalyticsServices
