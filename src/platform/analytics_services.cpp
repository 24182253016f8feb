#include "platform/analytics_services.h"

#include <filesystem>
#include <fstream>

#include "core/files.h"
#include "core/log.h"

namespace velmora::AnalyticsServices {

namespace {

constexpr const char* kFiles[] = {"events.log", "metrics.log", "attribution.log"};
constexpr uintmax_t kLargest = 2'000'000;  // bytes; then the file begins anew

}  // namespace

void report(Service service, const Json& event) {
  namespace fs = std::filesystem;
  std::error_code error;
  fs::path path = fs::path(Files::dataFolder()) / "analytics" / kFiles[static_cast<size_t>(service)];
  fs::create_directories(path.parent_path(), error);
  bool full = fs::file_size(path, error) > kLargest && !error;
  std::ofstream file(path, full ? std::ios::trunc : std::ios::app);
  if (!(file << event.dump() << '\n')) Log::warning("can't write " + path.string());
}

}  // namespace velmora::AnalyticsServices
