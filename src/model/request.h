#pragma once
#include <functional>
#include <string>

#include "net/network.h"

namespace velmora {

using Reply = Network::JsonCallback;

// Sends a request to the game server. `read` takes what the model needs from a successful reply before
// `success` hears of it; when it throws JsonError, having changed nothing, the request counts as failed.
void request(const std::string& path, const Form& form, const std::string& name, Reply success, Reply failure,
             std::function<void(const Json&)> read = {}, int retryCount = 1);

}  // namespace velmora
