#pragma once
#include "ui/bars/tab_bar.h"

namespace velmora {

// The page of the player's friends.
class FriendsPage : public Component {
 public:
  virtual void Setup(TabBar* tabBar) = 0;  // with the bar when it is what the Party tab shows
};

// What the main screen's Party tab opens: the friends.
class PartyTabController : public Component {
 public:
  Ref<FriendsPage> friendsListController;
  Ref<TabBar> tabBar;

  void Setup();
  static void describe(Describe& t);

 private:
  void BackButtonOnClick();
};

}  // namespace velmora
