/*
 * Turns what the game wants to tell into small JSON events and hands them to AnalyticsServices.
 * Named events and attribution tokens pass through report(), which blanks the private fields; the
 * revenue events and the player's id build their JSON themselves, so a field added there goes out
 * as it is. LogEvent and LogParamedEvent end in LogMetricsEvent, which drops everything while
 * secondaryAnalyticsEnabled is off.
 */
#include "analytics/analytics_manager.h"

#include "config/analytics_event_tokens.h"
#include "config/app_constants.h"
#include "core/settings.h"
#include "engine/preferences.h"
#include "platform/analytics_services.h"

namespace velmora::AnalyticsManager {

namespace {

using AnalyticsServices::Service;

// Neither what players type nor what their device is known by is written down.
constexpr std::string_view kPrivate[] = {"InfoValue", "EnteredTextToSearch", "DeviceIdentifier"};

void report(Service service, const char* kind, const std::string& name,
            const std::optional<Form>& parameters) {
  Json event = Json::object({{kind, name}});
  if (parameters) {
    // A private field keeps its name and loses its value: InfoType "Email" with InfoValue "x" goes
    // out as "Email" and "". The names must match exactly, capitals included.
    Json values = Json::object();
    for (const auto& [field, value] : parameters->fields())
      values.set(field, std::ranges::count(kPrivate, field) ? "" : value);
    event.set("parameters", values);
  }
  AnalyticsServices::report(service, event);
}

}  // namespace

void Init() {
  AnalyticsServices::start(Service::Events, AppConstants::analyticsApiKey,
                           Json::object({{"version", AppConstants::appVersion}}));
  AnalyticsServices::start(Service::Attribution, Settings::text("attribution.app"),
                           Json::object({{"environment", "production"}}));
}

void SetUserAnalyticsData(int64_t playerId) {
  AnalyticsServices::report(Service::Events, Json::object({{"user", std::to_string(playerId)}}));
}

void LogEvent(const std::string& name) {
  report(Service::Events, "event", name, {});
  LogMetricsEvent(name, false);
}

void LogParamedEvent(const std::string& name, const Form& parameters) {
  report(Service::Events, "event", name, parameters);
  LogMetricsEvent(name, false, parameters);
}

void LogMetricsEvent(const std::string& name, bool onceOnly, const std::optional<Form>& parameters) {
  if (!AppConstants::secondaryAnalyticsEnabled) return;
  const std::string mark = "metrics-" + name;
  // The mark is written only after the report, so a call that returns early or throws leaves the
  // event free to be reported later. Calls without onceOnly neither read nor set it.
  if (onceOnly && Preferences::has(mark)) return;
  report(Service::Metrics, "event", name, parameters);
  if (onceOnly) Preferences::setInt(mark, 1);
}

void LogMetricsRevenueEvent(const std::string& name, double price, const std::string& currency,
                            const std::string& transactionId) {
  if (!AppConstants::secondaryAnalyticsEnabled) return;
  AnalyticsServices::report(
      Service::Metrics,
      Json::object(
          {{"revenue", price}, {"currency", currency}, {"payload", name}, {"transaction", transactionId}}));
}

void LogAttributionEvent(const std::string& token, const std::optional<Form>& parameters) {
  report(Service::Attribution, "token", token, parameters);
}

void LogAttributionRevenueEvent(const std::string& token, double amount, const std::string& currency,
                                const std::string& transactionId) {
  AnalyticsServices::report(
      Service::Attribution,
      Json::object(
          {{"token", token}, {"revenue", amount}, {"currency", currency}, {"transaction", transactionId}}));
}

// The onceOnly flag limits the metrics alone; the token goes to the attribution service at each
// call.
void LogMilestone(Milestone milestone, bool onceOnly) {
  LogAttributionEvent(AnalyticsEventTokens::get(milestone.name));
  LogMetricsEvent(std::string(milestone.name), onceOnly);
}

}  // namespace velmora::AnalyticsManager
