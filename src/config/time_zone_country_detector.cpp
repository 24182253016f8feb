/*
 * Turns the device's time zone into a country code through a JSON map that is read once, at
 * construction. The id from GetTimeZoneId goes into GetCountryCode, whose result
 * IsSupportedCountry can check; the fallback "AE" is itself in that list.
 */
#include "config/time_zone_country_detector.h"

#include <algorithm>

#include "core/clock.h"
#include "engine/resources.h"

namespace velmora {

TimeZoneCountryDetector::TimeZoneCountryDetector() {
  auto text = Resources::read(Resources::Kind::Text, "TimeZonesMap");
  // Text that doesn't parse counts like a missing resource.
  if (text) map_ = Json::parse(*text).value_or(Json());
}

std::string TimeZoneCountryDetector::GetTimeZoneId() const {
  auto zone = Clock::zone();
  return zone.empty() ? "Asia/Dubai" : zone;
}

std::string TimeZoneCountryDetector::GetCountryCode(std::string_view timeZoneId) const {
  const Json& country = map_[timeZoneId];
  return country.empty() ? "AE" : country.toText("AE");
}

bool TimeZoneCountryDetector::IsSupportedCountry(std::string_view countryCode) const {
  static constexpr std::string_view kCountries[] = {"DZ", "BH", "DJ", "EG", "IQ", "JO", "KW",
                                                    "LB", "LY", "MT", "MA", "OM", "QA", "SA",
                                                    "SY", "TN", "AE", "YE", "SD"};
  // The comparison is exact: "ae" isn't found.
  return std::ranges::find(kCountries, countryCode) != std::end(kCountries);
}

}  // namespace velmora
