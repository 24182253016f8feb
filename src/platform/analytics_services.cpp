/*
 * Appends each reported event as a line of JSON to the file of its service, and creates the folder
 * when it is missing. A start is reported as an event too, with its options under "start".
 * Failures end in a warning and don't reach the caller.
 */
#include "platform/analytics_services.h"

#include <filesystem>
#include <fstream>

#include "core/files.h"
#include "core/log.h"

namespace velmora::AnalyticsServices {

namespace {

// Indexed by Service, so the order must match that enum.
constexpr const char* kFiles[] = {"events.log", "metrics.log", "attribution.log", "social.log"};
constexpr uintmax_t kLargest = 2'000'000;  // bytes; then the file begins anew

}  // namespace

void start(Service service, const std::string& /*account*/, const Json& options) {
  report(service, Json::object({{"start", options}}));
}

void report(Service service, const Json& event) {
  namespace fs = std::filesystem;
  std::error_code error;
  fs::path path = fs::path(Files::dataFolder()) / "analytics" / kFiles[static_cast<size_t>(service)];
  fs::create_directories(path.parent_path(), error);
  const uintmax_t size = fs::file_size(path, error);
  // A missing file sets the error, and its size is then meaningless; it is created by appending.
  std::ofstream file(path, !error && size > kLargest ? std::ios::trunc : std::ios::app);
  if (!(file << event.dump() << '\n')) Log::warning("can't write " + path.string());
}

}  // namespace velmora::AnalyticsServices
