#include "model/request.h"

#include "core/localization.h"
#include "core/log.h"

namespace velmora {

void request(const std::string& path, const Form& form, const std::string& name, Reply success, Reply failure,
             std::function<void(const Json&)> read, int retryCount) {
  auto answered = [name, read, success = success.pinned(), failure = failure.pinned()](const Json& reply) {
    try {
      if (read) read(reply);
    } catch (const JsonError& error) {
      Log::error("the reply to " + name + " can't be read: " + error.what());
      return failure(Json::object({{"message", Localization::GetText("network error")}}));
    }
    success(reply);
  };
  Network::Post(AppConstants::baseUrl + path, form, name, answered, failure, retryCount);
}

}  // namespace velmora
