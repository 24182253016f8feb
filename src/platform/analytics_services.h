#pragma once
#include <string>

#include "core/json.h"

// The outside services that count what players do. A desktop has none: each of them is a file in the data
// folder, one line a call.
namespace velmora::AnalyticsServices {

enum class Service { Events, Metrics, Attribution, Social };

// The account decides where a real service would count. It stays out of the file.
void start(Service service, const std::string& account, const Json& options);
void report(Service service, const Json& event);

}  // namespace velmora::AnalyticsServices
