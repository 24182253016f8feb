#pragma once
#include "features/clan/clan_main_page.h"
#include "ui/bars/tab_controller.h"

namespace velmora {

// One of the pages that the Clan tab has, each for other players.
class ClanTabPage : public Component {
 public:
  virtual void Setup() {}  // each time that the player is here again
};

// For those who haven't come far enough.
class ClanUnreachedLevelController : public ClanTabPage {
 public:
  static constexpr int kLowestLevel = 6;  // that opens clans
  Ref<Label> why;

  void Setup() override;
  static void describe(Describe& t);
};

// For those who have yet to find a clan or to found one.
class WithoutClanController : public ClanTabPage {
 public:
  Ref<TabController> tabController;
  Ref<TabButton> adsPageTabButton;

  void Setup() override;
  static void describe(Describe& t);
};

// For members.
class WithClanController : public ClanTabPage {
 public:
  Ref<TabController> tabController;
  Ref<TabButton> mainPageTabButton;
  Ref<ClanMainPageController> clanMainPage;
  Ref<Node> adsManager;  // template

  void Setup() override;
  void ShowAdsPage();
  static void describe(Describe& t);

 private:
  void OnClanAdsLoaded(const std::vector<ClanAdvertModel>& adverts);
};

// What the main screen's Clan tab opens: the page that fits the player. Whoever is let in, removed or gets
// far enough while they look at it sees the other one.
class ClanMainController : public Component {
 public:
  static constexpr const char* kKey = "Clan";  // of its pages in the navigator
  Ref<ClanUnreachedLevelController> unreachedLevelController;
  Ref<WithoutClanController> withoutClanController;
  Ref<WithClanController> withClanController;
  Ref<Node> clanComingSoonWindow;  // while the server has no clans

  void Setup();
  void update() override;
  static void describe(Describe& t);

 private:
  ClanTabPage* fittingPage() const;
  bool fits() const;
  void OnBack();

  Ref<ClanTabPage> shownPage_;
  int64_t shownClan_ = 0;
};

}  // namespace velmora
