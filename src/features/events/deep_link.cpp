/*
 * Decides what a tapped inbox link does. A link without "goto" is opened as it is; any other is
 * parsed into a Target, whose scene name picks the shop, the voucher page or the special event's
 * page. A link that can't be read or names another scene has no effect.
 */
#include "features/events/deep_link.h"

#include "config/app_constants.h"
#include "core/text/text.h"
#include "engine/controls/input.h"
#include "model/local_player.h"
#include "platform/links.h"
#include "ui/deep_link_manager.h"
#include "ui/web_view.h"

namespace velmora::DeepLink {
namespace {

// A field stays empty when the link has no item for it.
struct Target {
  std::string sceneName, code, specialUrl;
};

// Between the first and the second separator. False without one: then the whole link does nothing.
bool take(std::string_view item, char separator, std::string& into) {
  const size_t from = item.find(separator);
  if (from == item.npos) return false;
  // In "code=WELCOME" from is 4 and there is no second separator, so the length comes from npos
  // and is huge; substr cuts it at the end and gives "WELCOME".
  into = item.substr(from + 1, item.find(separator, from + 1) - from - 1);
  return true;
}

bool ParseLink(std::string_view link, Target& target) {
  const auto holds = [](std::string_view item, std::string_view word) {
    return item.find(word) != item.npos;
  };
  // Without a '?' find returns npos, and npos + 1 wraps round to 0.
  std::string_view query = link.substr(link.find('?') + 1);  // all of it when there is none
  while (!query.empty()) {
    const std::string_view item = query.substr(0, query.find('&'));
    // The last item has no '&' after it, and removing more than is left would be undefined. For
    // "a=1&b=2" this removes 4 characters, then min(4, 3) = 3.
    query.remove_prefix(std::min(item.size() + 1, query.size()));
    const bool readable = holds(item, "scene_name")    ? take(item, '.', target.sceneName)
                          : holds(item, "code")        ? take(item, '=', target.code)
                          : holds(item, "special_url") ? take(item, '=', target.specialUrl)
                                                       : true;
    if (!readable) return false;
  }
  // Only the scene name is compared in lower case; the code and the address keep their letters as
  // written.
  target.sceneName = lowerCase(target.sceneName);
  return true;
}

// The page learns who the player is as the special event's own page does.
void OpenSpecialEventPage(const std::string& specialUrl) {
  const auto& event = LocalPlayer::GetInstance().specialEvent;
  if (!event || !specialUrl.starts_with("http")) return;
  const std::string& own = event->webUrl;
  const size_t from = own.find("player_id="), to = own.find('&');
  // The text from "player_id=" up to the first '&' is taken over, so "?player_id=7&x=1" yields
  // "player_id=7". That parameter must come before the first '&' of the address, and one must
  // follow it; otherwise nothing opens.
  if (from == own.npos || to == own.npos || to < from) return;
  Node* tapped = Input::selected();
  WebView::Open(specialUrl + "?" + own.substr(from, to - from) + "&app_version=" + AppConstants::appVersion,
                {.clickedButton = tapped ? tapped->get<Button>() : nullptr});
}

}  // namespace

void StartLinking(const std::string& link) {
  if (link.find("goto") == link.npos) return void(Links::open(link));
  Target target;
  if (!ParseLink(link, target)) return;
  if (target.sceneName == "shopscene")
    DeepLinkManager::Follow("ui", "shop");
  else if (target.sceneName == "voucherscene")
    DeepLinkManager::Follow("voucherscene", target.code);
  else if (target.sceneName == "specialeventscene")
    OpenSpecialEventPage(target.specialUrl);
}

}  // namespace velmora::DeepLink
