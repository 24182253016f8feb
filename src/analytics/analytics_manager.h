#pragma once
#include <algorithm>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>

#include "config/analytics_event_names.h"
#include "net/form.h"

// The one door through which the game reports what players do, to three services: one takes every event with
// its parameters, one counts them (the metrics), one knows from which advert a player came (the attribution)
// and has a token in place of a name. Main thread only.
namespace velmora::AnalyticsManager {

void Init();  // once for each start
void SetUserAnalyticsData(int64_t playerId);

// To the first two of them.
void LogEvent(const std::string& name);
void LogParamedEvent(const std::string& name, const Form& parameters);

// To the metrics alone. With `onceOnly` an event is reported once for each installation.
void LogMetricsEvent(const std::string& name, bool onceOnly, const std::optional<Form>& parameters = {});
void LogMetricsRevenueEvent(const std::string& name, double price, const std::string& currency,
                            const std::string& transactionId);
// To the attribution service alone.
void LogAttributionEvent(const std::string& token, const std::optional<Form>& parameters = {});
void LogAttributionRevenueEvent(const std::string& token, double amount, const std::string& currency,
                                const std::string& transactionId);

// A name out of AnalyticsEventNames; another one doesn't compile.
struct Milestone {
  consteval Milestone(const char* text) : name(text) {
    if (std::ranges::find(AnalyticsEventNames, name) == AnalyticsEventNames.end())
      throw std::out_of_range("no such milestone");
  }
  std::string_view name;
};
// One of the moments that metrics and attribution both count: LogMilestone("RandomGame").
void LogMilestone(Milestone milestone, bool onceOnly = false);

}  // namespace velmora::AnalyticsManager
