#pragma once
#include <array>

#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"
#include "ui/badge_view.h"
#include "ui/bars/bars.h"

namespace velmora {

// The bar along the bottom of the main scene, which the navigator shows and hides with the pages. It raises
// the tab of the area that is open; opening the areas is the main screen's business. Its object is named
// "TabBarCanvas".
class TabBar : public Component {
 public:
  Picture recordSprite, statsSprite;
  Ref<Image> recordSettingImg;
  Ref<Label> recordSettingTxt;
  Ref<Node> saleTag, shopSpecialOfferStateImage;
  std::array<Ref<Node>, 5> tabBarButtons;  // each has a picture and, as its first child, a label
  float animationTime = 0.1f;
  Ref<BadgeView> clanMessagesBadge;
  Ref<Image> clanPlayBadge;

  // The bar of the scene that is open; none elsewhere.
  static TabBar* Find();

  void Show(std::optional<MainTab> tab);  // raised; without one the bar slides away
  void SlideUpAnimation(MainTab tab, bool force);
  void Clan_OnClick();
  MainTab GetCurrentType() const { return currentTab_; }
  Node& GetTabButton(MainTab tab) const { return *tabBarButtons[static_cast<size_t>(tab)]; }

  void SetClanMessagesBadge(int count) { clanMessagesBadge->ShowBadge(count); }
  void SetClanPlayBadge(bool show) { clanPlayBadge->node().setActive(show); }
  void HideClanBadge();  // both of them

  void started() override;
  void update() override;
  static void describe(Describe& t);

 private:
  void ShowTabBar();
  void HideTabBar();
  Node& content() const { return *node().child(0); }
  void SetInputEnabled(bool enabled);
  void DeactivateContent() { content().setActive(false); }
  void pose(Node& button, bool raised);

  bool isShown_ = true;
  MainTab currentTab_ = MainTab::Home;
};

}  // namespace velmora
