#pragma once
#include <functional>
#include <string>

#include "engine/describe.h"
#include "engine/node.h"
#include "ui/bars/bars.h"

namespace velmora {

// Where the main screen, its bars and its buttons lead. Each is another feature's page.
enum class Page {
  Clan,
  Friends,
  Statistics,
  Record,
  Shop,  // behind the tabs
  NewGame,
  Match,
  Tournament,
  FreeCoins,
  LuckyWheel,
  Settings,
  StatisticsMenu,
  WeeklyRanks,
  ScoreRanks,
  Profile,  // of the player in ShownProfile
};
template <>
inline constexpr std::string_view enumNames<Page>[] = {
    "Clan",     "Friends",        "Statistics",  "Record",     "Shop",
    "NewGame",  "Match",          "Tournament",  "FreeCoins",  "LuckyWheel",
    "Settings", "StatisticsMenu", "WeeklyRanks", "ScoreRanks", "Profile"};

// One line in a page's source file adds it to the game: its template, whose topmost node has the page's
// component, and what is done each time that it has been opened.
//
//   static const Pages::Registered<ShopPage> page(Page::Shop, "shop", [](auto& shop) { shop.Setup(false); });
namespace Pages {

struct Entry {
  std::string templateName;
  Component* (*part)(const Node&) = nullptr;  // the page's component on a copy of the template
  std::function<void(Component&)> setUp;
};

Component& Original(Page page);  // to be copied by whoever opens it
// The only one of the scene, for pages that are shown and hidden. It is made, hidden, when it is first asked
// for.
Component& InScene(Page page, Node& parent);
void SetUp(Page page, Component& opened);
// A copy, over the pages that lie in `parent`. None when it is open there already.
Component* Open(Page page, Ref<Node> parent, const Bars& bars = NoBars);

void add(Page page, Entry entry);

template <class T>
struct Registered {
  template <class SetUp>
  Registered(Page page, const char* templateName, SetUp setUp) {
    add(page, {templateName, [](const Node& node) -> Component* { return node.get<T>(); },
               [setUp](Component& opened) { setUp(static_cast<T&>(opened)); }});
  }
};

}  // namespace Pages

}  // namespace velmora
