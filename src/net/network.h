#pragma once
#include <string>

#include "config/app_constants.h"
#include "core/json.h"
#include "engine/action.h"
#include "net/form.h"

// The one way to the game server. Main thread only.
namespace velmora::Network {

using JsonCallback = Callback<const Json&>;

// Sends the form, with what every request carries, and returns at once. Exactly one of the two callbacks
// runs, in a later frame, also when its screen has been closed by then. `success` gets the server's reply
// with its questions readable; `failure` gets the server's refusal or, when no usable reply came, a "message"
// in the player's language and a "statusCode".
//
//   Network::Post(AppConstants::baseUrl + ServerPaths::gameFetch, {{"game_id", id}},
//   RequestNames::getOneVori,
//                 {this, &GamePage::OnGameFetched}, {this, &GamePage::OnFetchFailed});
//
// `requestName` names the request in analytics and tells which parts of the reply are protected. `retryCount`
// is how often a rejected sign-in token may be renewed and the request sent again. A `timeout` (seconds)
// below 1 sets no limit.
void Post(const std::string& url, const Form& parameters, const std::string& requestName,
          JsonCallback success, JsonCallback failure, int retryCount = 1,
          int timeout = AppConstants::requestTimeout);
// The same, but the callback has run when it returns, unless the token had to be renewed first.
void SynchronizedPost(const std::string& url, const Form& parameters, const std::string& requestName,
                      JsonCallback success, JsonCallback failure, int retryCount = 1,
                      int timeout = AppConstants::requestTimeout);

// Whether a failure is the server's own no, unlike one by which it is in trouble or out of reach.
bool isRefusal(const Json& failure);

// Where the device is, by its time zone; found at the first request.
std::string GetCountryCode();

}  // namespace velmora::Network
