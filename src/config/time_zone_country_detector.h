#pragma once
#include <string>
#include <string_view>

#include "core/json.h"

namespace velmora {

// Finds the player's country by the device's time zone.
class TimeZoneCountryDetector {
 public:
  TimeZoneCountryDetector();  // reads the text resource "TimeZonesMap"; without it every country is "AE"

  std::string GetTimeZoneId() const;
  std::string GetCountryCode(std::string_view timeZoneId) const;  // two capital letters
  // Whether the game has content for this country.
  bool IsSupportedCountry(std::string_view countryCode) const;

 private:
  Json map_;
};

}  // namespace velmora
