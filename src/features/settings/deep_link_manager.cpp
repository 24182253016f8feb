/*
 * Turns an activated link into an action of the game. The link names an order and one parameter;
 * the order is looked up in a table that starts with "ui" and "web" and that AddOrder can extend.
 * "ui" looks the parameter up among the actions added with AddUI, while "web" opens a page if it
 * belongs to one of the configured sites.
 */
#include "features/settings/deep_link_manager.h"

#include <map>

#include "core/log.h"
#include "core/settings.h"
#include "features/settings/web_view.h"
#include "platform/link_activation.h"

namespace velmora::DeepLinkManager {

namespace {

// Created at first use, so orders can be added even during static initialisation elsewhere.
std::map<std::string, Order>& orders() {
  static std::map<std::string, Order> all = {{"ui", &OpenUI}, {"web", &OpenWebView}};
  return all;
}

std::map<std::string, Action>& uiValueMap() {
  static std::map<std::string, Action> all;
  return all;
}

// "https://host:port" of an address; empty for every other scheme.
std::string originOf(const std::string& address) {
  if (!address.starts_with("https://")) return {};
  return address.substr(0, address.find_first_of("/?#\\", 8));
}

bool isOwnSite(const std::string& address) {
  const std::string origin = originOf(address);
  // An empty origin would equal that of a setting which is not https either.
  if (origin.empty()) return false;
  for (auto setting : {"links.site", "server.mena", "server.europe", "server.iran"})
    if (origin == originOf(Settings::text(setting))) return true;
  return false;
}

}  // namespace

void AddOrder(const std::string& key, Order order) { orders()[key] = std::move(order); }
void AddUI(const std::string& key, Action action) { uiValueMap()[key] = std::move(action); }

void Start() {
  // A static local, so further calls of Start add no second listener.
  static const bool listens = [] {
    LinkActivation::listen(&onDeepLinkActivated);
    return true;
  }();
  static_cast<void>(listens);
}

void onDeepLinkActivated(const std::string& url) {
  const size_t question = url.find('?');
  if (question == url.npos) return;
  // A link ending in "?ui!shop" gives the order "ui" with "shop". A further ? or ! ends the
  // parameter; without one, substr stops at the end of the text.
  const std::string order = url.substr(question + 1, url.find('?', question + 1) - question - 1);
  const size_t mark = order.find('!');
  if (mark == order.npos) return;
  const auto found = orders().find(order.substr(0, mark));
  if (found != orders().end()) found->second(order.substr(mark + 1, order.find('!', mark + 1) - mark - 1));
}

void OpenUI(const std::string& parameters) {
  if (const auto found = uiValueMap().find(parameters); found != uiValueMap().end()) found->second();
}

void OpenWebView(const std::string& url) {
  if (isOwnSite(url))
    WebView::Open(url);
  else
    Log::warning("A link to a page that is not the game's own was refused");
}

}  // namespace velmora::DeepLinkManager
