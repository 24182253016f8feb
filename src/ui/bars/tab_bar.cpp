/*
 * Raises the tab of the open area and slides the whole bar in and out by its first child. Show
 * first makes sure that the bar is there and then passes the tab to SlideUpAnimation, which does
 * nothing if that tab is raised already. Touches are off from the start of a change until the
 * raised button has arrived. Each frame, update brings the shop's signs in line with the local
 * player.
 */
#include "ui/bars/tab_bar.h"

#include "config/app_constants.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "model/clan/clan_badges.h"
#include "model/local_player.h"
#include "ui/animation_lib.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<TabBar> tabBarType("TabBar");

TabBar* TabBar::Find() {
  Node* bar = Stage::get().find("TabBarCanvas");
  return bar ? bar->get<TabBar>() : nullptr;
}

void TabBar::started() {
  // Forced, because currentTab_ names a tab from the beginning, while the buttons may not have
  // taken their poses yet.
  SlideUpAnimation(currentTab_, true);  // a link may have led on already
  const bool statistics = AppConstants::recordTabShowsStatistics;
  recordSettingImg->setPicture(statistics ? statsSprite : recordSprite);
  recordSettingTxt->setKey(statistics ? "Stats_Page" : "Record");
}

void TabBar::Show(std::optional<MainTab> tab) {
  if (!tab) return HideTabBar();
  ShowTabBar();
  SlideUpAnimation(*tab, false);
}

void TabBar::SlideUpAnimation(MainTab tab, bool force) {
  if (tab != currentTab_ || force) {
    SetInputEnabled(false);
    // Lowering them all saves asking which one was up. The chosen button is among them, so its
    // raised pose has to come last.
    for (auto& button : tabBarButtons) pose(*button, false);
    pose(GetTabButton(tab), true);
    currentTab_ = tab;
  }
}

// Sales and offers come and go while the bar is there, and after signing in the server tells of them later.
void TabBar::update() {
  const LocalPlayer& player = LocalPlayer::GetInstance();
  shopSpecialOfferStateImage->setActive(Utils::SecondsUntil(player.specialOfferEnds) > 0);
  saleTag->setActive(player.isSale);
  // A hidden tag has its pulse ended. A visible one gets a new pulse only if none runs, or one
  // would be added in each frame.
  if (!saleTag->shown())
    Tweens::killOn(*saleTag);
  else if (!Tweens::runningOn(*saleTag))  // other screens end all tweens
    AnimationLib::PulseAnimation(*saleTag, 0.1f);
}

void TabBar::pose(Node& button, bool raised) {
  constexpr float kRaisedOffset = 20, kFaint = 0.5f;
  Tween move = Tween::move(button, {button.position().x, raised ? kRaisedOffset : 0}, animationTime);
  Tween::scale(button, raised ? Vec2{1.1f, 1.1f} : Vec2{1, 1}, animationTime);
  Tween::fade(button.need<Image>(), raised ? 1 : kFaint, animationTime);
  Tween::fade(button.child(0)->need<Label>(), raised ? 1 : 0, animationTime);
  // Only the raised button goes on to give the touches back, so that happens once per change.
  if (!raised) return;
  move.then({this, [](TabBar& bar) { bar.SetInputEnabled(true); }});
  UiAnimations::EndsAnyway(move);
}

void TabBar::Clan_OnClick() {
  // The model's count is cleared together with the badge, so that the two agree.
  ClanBadges::ClanMessageCount = 0;
  clanMessagesBadge->ShowBadge(0);
  SlideUpAnimation(MainTab::Clan, false);
}

void TabBar::HideClanBadge() {
  clanMessagesBadge->HideBadge();
  SetClanPlayBadge(false);
}

void TabBar::HideTabBar() {
  // The flag changes at once, but the content stays active until its slide is over. A second call
  // in between does nothing.
  if (std::exchange(isShown_, false))
    PopupAnimations::HideTabbar(content(), {this, &TabBar::DeactivateContent});
}

void TabBar::ShowTabBar() {
  if (std::exchange(isShown_, true)) return;
  // Has to be active before it slides in, as the last hiding switched it off at its end.
  content().setActive(true);
  PopupAnimations::ShowTabbar(content());
}

void TabBar::SetInputEnabled(bool enabled) {
  // Acts on the nearest canvas above the bar, and does nothing if there is none.
  if (auto* canvas = node().inParents<Canvas>()) canvas->touchable = enabled;
}

void TabBar::describe(Describe& t) {
  using T = TabBar;
  t.members<&T::recordSprite, &T::statsSprite, &T::recordSettingImg, &T::recordSettingTxt, &T::saleTag,
            &T::shopSpecialOfferStateImage, &T::tabBarButtons, &T::animationTime, &T::clanMessagesBadge,
            &T::clanPlayBadge>();
}

}  // namespace velmora
