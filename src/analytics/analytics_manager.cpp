#include "analytics/analytics_manager.h"

#include <algorithm>

#include "config/analytics_event_tokens.h"
#include "config/app_constants.h"
#include "engine/preferences.h"
#include "platform/analytics_services.h"

namespace velmora::AnalyticsManager {

namespace {

using AnalyticsServices::Service;

// What players type stays on the device.
constexpr std::string_view kPrivate[] = {"InfoValue", "EnteredTextToSearch"};

void report(Service service, const char* key, const std::string& name,
            const std::optional<Form>& parameters) {
  auto event = Json::object({{key, name}});
  if (parameters) {
    Json values = Json::object();
    for (const auto& [field, value] : parameters->fields())
      values.set(field, std::ranges::count(kPrivate, field) ? "" : value);
    event.set("parameters", values);
  }
  AnalyticsServices::report(service, event);
}

}  // namespace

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
  auto mark = "metrics-" + name;
  if (onceOnly && Preferences::has(mark)) return;
  report(Service::Metrics, "event", name, parameters);
  if (onceOnly) Preferences::setInt(mark, 1);
}

void LogAttributionEvent(const std::string& token, const std::optional<Form>& parameters) {
  report(Service::Attribution, "token", token, parameters);
}

void LogMilestone(const std::string& name, bool onceOnly) {
  LogAttributionEvent(AnalyticsEventTokens::get(name));
  LogMetricsEvent(name, onceOnly);
}

}  // namespace velmora::AnalyticsManager
