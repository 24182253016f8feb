/*
 * Finds a name's position in AnalyticsEventNames and returns the text at that position in the
 * setting "attribution.events".
 */
#include "config/analytics_event_tokens.h"

#include <algorithm>
#include <stdexcept>

#include "config/analytics_event_names.h"
#include "core/settings.h"

namespace velmora::AnalyticsEventTokens {

std::string get(std::string_view eventName) {
  auto event = std::ranges::find(AnalyticsEventNames, eventName);
  if (event == AnalyticsEventNames.end())
    throw std::out_of_range("no attribution event " + std::string(eventName));
  // Both lists must keep one order: "LoadPlayer" at index 5 takes entry 5.
  return Settings::get("attribution.events")[static_cast<size_t>(event - AnalyticsEventNames.begin())]
      .toText();
}

}  // namespace velmora::AnalyticsEventTokens
