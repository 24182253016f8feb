#pragma once
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/action.h"
#include "engine/node.h"

// What players see when a request has failed. It takes the loading overlay down.
//
//   void ShopPage::OnBuyFailed(const Json& reply) { LinkPopup::Setup(reply, node(), {this, &ShopPage::Buy});
//   }
namespace velmora::LinkPopup {

// Says what the server says; without a reply, or a "message" in it, that there is no connection. The last
// button does `retryAction`, if any, and is called "Retry" unless `retry` is off. Before it stands the link
// that the reply brings, or the way to the support when the request never reached the server or
// `forceSupport` asks for it.
void Setup(const Json& response, Ref<Node> parent, Action retryAction = {}, bool retry = true,
           bool forceSupport = false, Action onClose = {});

// The same popup with a text of the caller's and one button.
void Setup(const std::string& message, Ref<Node> parent, Action action = {}, bool retry = true);

void ShowPopup(const std::vector<std::string>& buttonTexts, const std::vector<Action>& buttonActions,
               const std::string& message, Ref<Node> parent, Action onClose = {});

}  // namespace velmora::LinkPopup
