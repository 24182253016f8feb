#pragma once
#include <string>

#include "core/json.h"
#include "engine/action.h"

// What players see when a request has failed: `Waiting` (ui/waiting.h) opens it for most screens.
namespace velmora::LinkPopup {

// Takes the loading overlay down and says what the server says. The last button does `retryAction`, if any,
// and is called "Retry" unless `retry` is off. Before it stands the link that the reply brings, or the way to
// the support when the request never reached the server or `forceSupport` asks for it. `dismissed` runs when
// the player closes the popup by anything but the last button.
void Setup(const Json& reply, Action retryAction = {}, bool retry = true, bool forceSupport = false,
           Action dismissed = {});

// The reply's own words; without any, that there is no connection.
std::string MessageOf(const Json& reply);

}  // namespace velmora::LinkPopup
