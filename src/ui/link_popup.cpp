#include "ui/link_popup.h"

#include "core/json_util.h"
#include "core/localization.h"
#include "engine/scene_file.h"
#include "platform/links.h"
#include "platform/support_link.h"
#include "ui/loading.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"

namespace velmora::LinkPopup {
namespace {

using JsonUtil::IsNullOrEmpty;
using Localization::GetText;

std::string mainButton(const Action& action, bool retry) { return GetText(action && retry ? "Retry" : "OK"); }

}  // namespace

void Setup(const Json& response, Ref<Node> parent, Action retryAction, bool retry, bool forceSupport,
           Action onClose) {
  std::vector<std::string> texts = {mainButton(retryAction, retry)};
  std::vector<Action> actions = {retryAction};
  auto first = [&](std::string text, Action action) {
    texts.insert(texts.begin(), std::move(text));
    actions.insert(actions.begin(), std::move(action));
  };
  if (!response.isNull()) {
    const Json &url = response["link_url"], &title = response["link_title"];
    if (!IsNullOrEmpty(url) && !IsNullOrEmpty(title))
      first(title.toText(""), [address = url.toText("")] { Links::open(address); });
    else if (IsNullOrEmpty(response["status"]) || forceSupport)
      first(GetText("CallSupport"), Utils::OpenSupportLink);
  }
  const Json& message = response["message"];
  ShowPopup(texts, actions, IsNullOrEmpty(message) ? GetText("network error") : message.toText(""), parent,
            std::move(onClose));
}

void Setup(const std::string& message, Ref<Node> parent, Action action, bool retry) {
  ShowPopup({mainButton(action, retry)}, {action}, message, parent);
}

void ShowPopup(const std::vector<std::string>& buttonTexts, const std::vector<Action>& buttonActions,
               const std::string& message, Ref<Node> parent, Action onClose) {
  Loading::SetActive(false);
  // The screen that asked may be gone, but its player still has to know.
  Node* place = parent.kept();
  while (place && !place->alive()) place = place->parent();
  if (auto* popup =
          SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("Popup"), place, std::move(onClose)))
    popup->Setup({.title = GetText("Error"),
                  .message = message,
                  .buttons = buttonTexts,
                  .actions = buttonActions,
                  .greenButtons = buttonTexts.size() == 2});
}

}  // namespace velmora::LinkPopup
