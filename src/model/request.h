#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "net/network.h"

namespace velmora {

using Reply = Network::JsonCallback;

// Sends a request to the game server. `read` takes what the model needs from a successful reply before
// `success` hears of it; when it throws JsonError, having changed nothing, the request counts as failed.
void request(const std::string& path, const Form& form, const std::string& name, Reply success, Reply failure,
             std::function<void(const Json&)> read = {}, int retryCount = 1);

// The same where the reply brings something: `read` makes it, and `success` gets it.
template <class Brought, class Read>
void request(const std::string& path, const Form& form, const std::string& name,
             Callback<const Brought&> success, Reply failure,
             Read read) requires(!std::same_as<Brought, Json>) {
  auto brought = std::make_shared<std::optional<Brought>>();
  request(
      path, form, name, [brought, done = success.pinned()] { done(**brought); }, std::move(failure),
      [brought, read](const Json& reply) { brought->emplace(read(reply)); });
}

// For requests that cost something and name neither a game nor a question, as their "request_id": each gets
// an id of its own, or that of an equal one whose reply got lost. `tap` says what the player wants and what
// they see of it: whoever sees that they have got it wants another.
std::string requestId(const std::string& tap);

}  // namespace velmora
