/*
 * Draws bars and small popups from their templates, in states that a running game would reach. The
 * fixture fills the shared LocalPlayer with fixed values under a held clock, and the tests place
 * widgets on the page, change them and call picture() after a change. Widgets stay on the page
 * until they are destroyed, so the order of the calls decides what a picture shows.
 */
#include "core/clock.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "template_pictures.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"
#include "ui/bars/tab_controller.h"
#include "ui/popups/voucher_popup.h"
#include "ui/widgets/text_widgets.h"
#include "ui/widgets/timer_controller.h"

namespace velmora {
namespace {

struct WidgetTemplates : TemplatePictures {
  LocalPlayer& me = LocalPlayer::GetInstance();

  WidgetTemplates() {
    // Held first, because the time of the last heart is counted back from Utils::Now() below.
    Clock::hold(1'700'000'000'000, "Asia/Dubai");
    Utils::serverTimeOffset = 4 * 3600;
    me.level = 12;
    me.currentXp = 1240;
    me.maxXp = 3000;
    me.coin->amount = 12500;
    me.hearts.amount = 3;
    me.hearts.lastHeartRevivedAt = Utils::Now() - 600;
    me.isSale = true;
  }
  // The player is shared by the whole program, so the coins, level and booster set here would
  // otherwise reach later tests.
  ~WidgetTemplates() override { LocalPlayer::ResetInstance(); }
  Node& place(const char* name, Vec2 at) {
    Node& made = instantiate(name, page);
    made.setPosition(at);
    return made;
  }
};

TEST_P(WidgetTemplates, Bars) {
  place("toggle_switch", {0, 250});
  auto& timer = place("timer", {0, 100}).need<TimerController>();
  timer.SetWeekly();
  timer.SetActive(true);
  place("text_field", {0, -100}).child("Hint")->need<Label>().setKey("Search_Player");
  place("tabs", {0, -520});
  auto& bar = instantiate("navbar", page).need<Navbar>();
  auto& tabs = instantiate("tab_bar", page).need<TabBar>();
  tabs.SetClanMessagesBadge(4);
  tabs.SetClanPlayBadge(true);
  picture("bars");

  me.booster.ID = 1;
  // 2700 seconds are 45 minutes from now.
  me.booster.UpdateStatus(Utils::UtcNowSeconds() + 2700);
  bar.SetupBoosterGuide();
  tabs.Shop_OnClick();
  picture("bars-booster");
  bar.OnShopState();
  picture("bars-shop");
}

TEST_P(WidgetTemplates, SmallPopups) {
  auto& voucher = instantiate("voucher_popup", page);
  voucher.need<VoucherPopupScript>().Setup("50 " + text("Coin"), "Images/shop/coins3", {});
  picture("popup-voucher");
  // Removed so that it doesn't stand in the picture of the league popup.
  voucher.destroy();
  instantiate("league_popup", page);
  picture("popup-league");
}

IN_ARABIC_AND_ENGLISH(WidgetTemplates);

}  // namespace
}  // namespace velmora
