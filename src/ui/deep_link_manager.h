#pragma once
#include <string>

#include "engine/component.h"

// Links that lead into the game: of a page in the web view, or from outside. They read
//
//   xeldp://go?shop!coins        any address, "?", the key of an order, "!" and its parameter
//
// and do what was added for that key, or nothing. The orders "ui" and "web" are always there. Main thread
// only.
namespace velmora::DeepLinkManager {

using Order = Callback<const std::string&>;

// Screens add theirs when they are made. Of several with one key the first counts, as long as its screen is
// there.
void AddOrder(const std::string& key, Order order);
void AddUI(const std::string& key, Action action);  // for links such as xeldp://go?ui!settings

// From here on links from outside are followed, first one that has come before. When the main screen goes,
// they wait for the next one.
void Start(Component& mainScreen);
void onDeepLinkActivated(const std::string& url);
void Follow(const std::string& key, const std::string& parameter);  // the same for a link's two parts

void OpenUI(const std::string& parameters);
void OpenWebView(const std::string& url);  // pages of the game's own sites; other senders' are refused
bool IsOwnSite(const std::string& address);

}  // namespace velmora::DeepLinkManager
