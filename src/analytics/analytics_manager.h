#pragma once
#include <optional>
#include <string>

#include "net/form.h"

// The one door through which the game reports what players do. Main thread only.
namespace velmora::AnalyticsManager {

void LogEvent(const std::string& name);
void LogParamedEvent(const std::string& name, const Form& parameters);

// To the metrics service alone. With `onceOnly` an event is reported once for each installation.
void LogMetricsEvent(const std::string& name, bool onceOnly, const std::optional<Form>& parameters = {});
// To the attribution service alone, which knows events by tokens.
void LogAttributionEvent(const std::string& token, const std::optional<Form>& parameters = {});
// One of the moments that both of them count, such as "RandomGame".
void LogMilestone(const std::string& name, bool onceOnly = false);

}  // namespace velmora::AnalyticsManager
