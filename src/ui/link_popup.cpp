/*
 * Turns a failed reply into a popup with one or two buttons. An optional help button comes first
 * and the retry or OK button last; offer adds text and action together, so that both lists keep
 * the same order.
 */
#include "ui/link_popup.h"

#include "core/json_util.h"
#include "core/localization.h"
#include "platform/links.h"
#include "ui/loading.h"
#include "ui/popup_view.h"
#include "ui/support_link.h"

namespace velmora {

using JsonUtil::IsNullOrEmpty;
using Localization::GetText;

std::string LinkPopup::MessageOf(const Json& reply) {
  const Json& message = reply["message"];
  return IsNullOrEmpty(message) ? GetText("network error") : message.toText("");
}

void LinkPopup::Setup(const Json& reply, Action retryAction, bool retry, bool forceSupport,
                      Action dismissed) {
  // The overlay takes all touches, so it has to go for the popup to be used.
  Loading::SetActive(false);
  PopupContent content{.title = GetText("Error"), .message = MessageOf(reply), .dismissed = dismissed};
  auto offer = [&](std::string text, const Action& action) {
    content.buttons.push_back(std::move(text));
    content.actions.push_back(action);
  };
  auto offerHelp = [&](std::string text, const Action& help) {
    // Help also counts as dismissing, so `dismissed` follows it.
    offer(std::move(text), [help, dismissed = dismissed.pinned()] {
      help();
      dismissed();
    });
  };
  if (!reply.isNull()) {
    const Json &url = reply["link_url"], &title = reply["link_title"];
    // A link needs both address and title, and goes before the support even with forceSupport. A
    // null reply offers neither.
    if (!IsNullOrEmpty(url) && !IsNullOrEmpty(title))
      offerHelp(title.toText(""), [address = url.toText("")] { Links::open(address); });
    else if (IsNullOrEmpty(reply["status"]) || forceSupport)
      offerHelp(GetText("CallSupport"), Utils::OpenSupportLink);
  }
  offer(GetText(retryAction && retry ? "Retry" : "OK"), retryAction);
  content.greenButtons = content.buttons.size() == 2;
  PopupView::Open(content);
}

}  // namespace velmora
