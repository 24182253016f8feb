#include "model/request.h"

#include <set>
#include <utility>

#include "config/players_own.h"
#include "core/cipher/random_text.h"
#include "core/localization.h"
#include "core/log.h"
#include "model/local_player.h"
#include "ui/app_link.h"

namespace velmora {

namespace {

PlayersOwn<std::set<std::string>> unanswered;  // ids of requests to which no reply has come

}  // namespace

std::string requestId(const std::string& tap) {
  const std::string begin = tap + " ";
  auto lost = unanswered->lower_bound(begin);
  if (lost != unanswered->end() && lost->starts_with(begin)) return unanswered->extract(lost).value();
  return begin + randomText(16, "0123456789abcdef");
}

void request(const std::string& path, const Form& form, const std::string& name, Reply success, Reply failure,
             std::function<void(const Json&)> read, int retryCount) {
  auto failed = [id = form["request_id"], failure = failure.pinned()](const Json& reply) {
    if (!id.empty() && !Network::isRefusal(reply)) unanswered->insert(id);
    // What a lost one has brought or cost comes with a load, and so does the reason for a refusal, such as
    // coins that were spent elsewhere. What nobody waits for follows each load and must not ask for another.
    // Nor must a server in trouble be asked afresh: the main screen does it until there is a reply.
    if ((!id.empty() || failure) && !std::exchange(LocalPlayer::GetInstance().isOutdated, true))
      appLink.listGames();
    failure(reply);
  };
  auto succeeded = [name, read, success = success.pinned(), failed](const Json& reply) {
    try {
      if (read) read(reply);
    } catch (const JsonError& error) {
      Log::error("the reply to " + name + " can't be read: " + error.what());
      return failed(Json::object({{"message", Localization::GetText("network error")}}));
    }
    success(reply);
  };
  const std::string base = path.starts_with('/') ? AppConstants::baseUrl : "";  // or a whole address
  Network::Post(base + path, form, name, succeeded, failed, retryCount);
}

}  // namespace velmora
