/*
 * Takes links apart and calls what is kept under their key. onDeepLinkActivated cuts out key and
 * parameter, and Follow looks the key up in Orders. The order "ui" then looks its parameter up in
 * UIValueMap, while "web" opens a page once IsOwnSite has agreed. An unknown key finds an empty
 * callback, which is called like any other and does nothing.
 */
#include "ui/deep_link_manager.h"

#include <algorithm>
#include <vector>

#include "core/log.h"
#include "core/settings.h"
#include "platform/link_activation.h"
#include "ui/web_view.h"

namespace velmora::DeepLinkManager {

namespace {

template <class Call>
struct Keyed {
  std::string Key;
  Call Action;
};
using DeepLinkOrder = Keyed<Order>;
using InGameOrder = Keyed<Action>;

// These two belong to no screen and stand first, so an order added later under "ui" or "web"
// doesn't replace them.
std::vector<DeepLinkOrder> Orders = {{"ui", &OpenUI}, {"web", &OpenWebView}};
std::vector<InGameOrder> UIValueMap;

template <class Call>
void add(std::vector<Keyed<Call>>& all, const std::string& key, Call action) {
  std::erase_if(all, [](const auto& order) { return !order.Action; });  // of screens that are gone
  all.push_back({key, std::move(action)});
}

// The first of that key whose screen is there.
template <class Call>
Call find(const std::vector<Keyed<Call>>& all, const std::string& key) {
  // Callbacks of closed screens stay listed until the next add, hence the test of Action. The
  // caller gets a copy, so the action may itself add orders.
  const auto found =
      std::ranges::find_if(all, [&](const auto& order) { return order.Key == key && order.Action; });
  return found == all.end() ? Call() : found->Action;
}

// "https://host:port" of an address; empty for every other scheme.
std::string originOf(const std::string& address) {
  if (!address.starts_with("https://")) return {};
  // The search starts at 8, behind the slashes of the scheme. A backslash ends the host too, as
  // browsers read it as a slash.
  return address.substr(0, address.find_first_of("/?#\\", 8));
}

}  // namespace

void AddOrder(const std::string& key, Order order) { add(Orders, key, std::move(order)); }
void AddUI(const std::string& key, Action action) { add(UIValueMap, key, std::move(action)); }

void Start(Component& mainScreen) {
  LinkActivation::listen({&mainScreen, [](Component&, const std::string& url) {
                            // Nothing can be shown over a web page.
                            if (auto* page = Stage::get().find<WebView>()) page->Leave();
                            onDeepLinkActivated(url);
                          }});
}

void onDeepLinkActivated(const std::string& url) {
  const size_t question = url.find('?');
  if (question == url.npos) return;
  // Reads from the first "?" to a second one or the end: "?shop!coins!x" gives the key "shop" and
  // the parameter "coins". A parameter therefore holds neither "?" nor "!".
  const std::string order = url.substr(question + 1, url.find('?', question + 1) - question - 1);
  const size_t mark = order.find('!');
  if (mark == order.npos) return;
  Follow(order.substr(0, mark), order.substr(mark + 1, order.find('!', mark + 1) - mark - 1));
}

void Follow(const std::string& key, const std::string& parameter) { find(Orders, key)(parameter); }

void OpenUI(const std::string& parameters) { find(UIValueMap, parameters)(); }

bool IsOwnSite(const std::string& address) {
  const std::string origin = originOf(address);
  // A setting that isn't an https address has an empty origin as well, and would otherwise match.
  if (origin.empty()) return false;
  for (auto setting : {"links.site", "server.mena", "server.europe", "server.iran"})
    if (origin == originOf(Settings::text(setting))) return true;
  return false;
}

void OpenWebView(const std::string& url) {
  if (IsOwnSite(url))
    WebView::Open(url);
  else
    Log::warning("A link to a page that is not the game's own was refused");
}

}  // namespace velmora::DeepLinkManager
