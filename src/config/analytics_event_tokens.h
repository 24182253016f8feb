#pragma once
#include <string>
#include <string_view>

namespace velmora::AnalyticsEventTokens {

// What the attribution service calls the event of this name. Throws std::out_of_range for one that it doesn't
// count.
std::string get(std::string_view eventName);

}  // namespace velmora::AnalyticsEventTokens
