/*
 * Builds interface templates on a page, fills them with fixed data and takes a named picture of
 * each arrangement. The fixture holds the clock and fills the one shared player before each test
 * body runs, and the widgets are then placed on top of that state. A test that wants other player
 * values writes them before it sets up the widgets meant to show them. Pictures taken later in a
 * test still contain what was placed earlier, unless it was destroyed.
 */
#include "core/clock.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "support/template_pictures.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"
#include "ui/bars/tab_controller.h"
#include "ui/cells/game_cells.h"
#include "ui/cells/rounded_card.h"
#include "ui/popups/voucher_popup.h"
#include "ui/widgets/text_widgets.h"
#include "ui/widgets/timer_controller.h"

namespace velmora {
namespace {

struct WidgetTemplates : TemplatePictures {
  LocalPlayer& me = LocalPlayer::GetInstance();

  WidgetTemplates() {
    // The same instant in two units, milliseconds here and seconds on the next line. Both come
    // before the first Utils::Now(), so ages and deadlines are counted from a fixed start and not
    // from the day of the run.
    Clock::hold(1'700'000'000'000, "Asia/Dubai");
    Utils::SetServerTime(1'700'000'000);
    me.level = 12;
    me.currentXp = 1240;
    me.maxXp = 3000;
    me.coin->amount = 12500;
    me.hearts.amount = 3;
    me.hearts.lastHeartRevivedAt = Utils::Now() - 600;
    me.isSale = true;
  }
  // The player is a singleton, so without this reset the level, coins and booster of one test
  // would carry over into the next.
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

  // The ID and an end 2700 seconds (45 minutes) ahead are set before SetupBoosterGuide(), because
  // the bar was built earlier, for a picture without a booster.
  me.booster.ID = 1;
  me.booster.UpdateStatus(Utils::UtcNowSeconds() + 2700);
  bar.SetupBoosterGuide();
  tabs.Show(MainTab::Shop);
  picture("bars-booster");
  bar.Show(UpperBar::Shop);
  picture("bars-shop");
}

// Derives the remaining fields from the scores, so that cells differ but stay the same in every
// run. With mine = 9 and theirs = 7 the opponent gets id 29, level 12 and avatar {64, 0, 74, 27,
// 145}, and 9 % 4 = 1 message is unseen. The age is in seconds before Utils::Now().
std::shared_ptr<AbstractGame> game(GameState state, const char* opponent, int mine, int theirs, int64_t ago) {
  auto made = std::make_shared<AbstractGame>(Json());
  made->state = state;
  made->myScore = mine;
  made->updatedAt = Utils::Now() - ago;
  made->opponent.id = 20 + mine;
  made->opponent.username = opponent;
  made->opponent.level = 3 + mine;
  made->opponent.score = theirs;
  *made->opponent.avatar = {61 + mine % 6, 0, 67 + theirs, 3 * mine, 100 + 5 * mine};
  made->unseenMessages = mine % 4;
  return made;
}

TEST_P(WidgetTemplates, GameCells) {
  const struct {
    const char* cell;
    std::shared_ptr<AbstractGame> game;
  } games[] = {
      {"game_cell", game(GameState::CAN_PLAY_FIRST, "سلمى", 9, 7, 11520)},
      {"game_cell", game(GameState::CAN_PLAY_SECOND, "Abdulrahman_2027", 12, 14, 95000)},
      {"game_cell_waiting", game(GameState::WAITING_FOR_OPPONENT_PLAYER, "خالد", 6, 5, 45)},
      {"game_cell_waiting", game(GameState::WAITING_FOR_ACCEPTION, "نورة", 0, 0, 700)},
      {"game_cell_finished", game(GameState::FINISHED, "ليلى", 14, 11, 180000)},
      {"game_cell_finished", game(GameState::OPPONENT_EXPIRED, "فهد الدوسري", 5, 2, 400000)},
      {"game_cell_finished", game(GameState::GIVE_UP, "Omar", 2, 4, 500000)},
  };
  // Seven cells at steps of 214 run from 760 down to -524.
  float y = 760;
  for (const auto& each : games) {
    place(each.cell, {0, y}).need<PVPCellScript>().Setup(each.game, {});
    y -= 214;
  }
  picture("games");
}

TEST_P(WidgetTemplates, LongNamesAndLargeNumbers) {
  me.level = 120;
  me.currentXp = 1'234'567;
  me.maxXp = 2'000'000;
  me.coin->amount = 12'345'678;
  me.hearts.amount = 1200;
  place("navbar", {});
  float y = 600;
  for (const char* cell : {"game_cell", "game_cell_waiting", "game_cell_finished"})
    for (const char* name : {"MohammedAlMutawa", "عبدالرحمن_المطوع"}) {
      // A score of 380 gives level 383 but 380 % 4 = 0 unseen messages, so the large count has to
      // be set by hand afterwards.
      auto shown = game(GameState::OPPONENT_EXPIRED, name, 380, 380, 400000);
      shown->unseenMessages = 120;
      place(cell, {0, y}).need<PVPCellScript>().Setup(shown, {});
      y -= 214;
    }
  picture("long-games");
}

// Cards take a ShopPage to report to; this one does nothing, so they can be drawn without a
// working shop.
struct NoShop : ShopPage {
  void Setup(bool) override {}
  void Purchase(const ShopPackageRow&, RoundedCardScript*) override {}
};

TEST_P(WidgetTemplates, ShopCards) {
  auto& shop = page.add<NoShop>();
  auto booster = [](int id, const char* description, int price) {
    ShopPackageRow made("", "BOOSTERS", description, "", 0, static_cast<float>(price), 0,
                        "Images/currency/booster3");
    made.sequenceId = id;
    return made;
  };
  // The discounted values are not computed here and must agree by hand: 10 plus a numerical 2
  // makes the finalValue of 12.
  ShopPackageRow more("", "HEART", "", "", 10, 8, 0, "Images/shop/hearts2");
  more.type = "hearts";
  more.hasDiscount = true;
  more.discountType = "NUMERICAL";
  more.percentage = 2;
  more.finalValue = 12;
  // Equals the sequenceId of the second booster below, so the two booster cards are drawn in
  // different situations.
  me.booster.ID = 2;
  const ShopPackageRow packages[] = {
      {"", "COIN", "", "", 200, 4, 0, "Images/shop/coins1"},
      {"", "COIN", "", "", 2600, 30, 20, "Images/shop/coins4"},
      {"", "COIN", "", "", 15000, 129.99f, 0, "Images/shop/coins6"},
      more,
      booster(1, "ضعف الخبرة لساعة", 60),
      booster(2, "3 أضعاف الخبرة ليوم", 400),
  };
  for (int i = 0; i < 6; ++i) {
    // Fills each row from the right: i = 0, 1, 2 give x = 341, 0, -341 at y = 400, and i = 3
    // starts again at x = 341, y = -40.
    const Vec2 at{static_cast<float>(1 - i % 3) * 341, i < 3 ? 400.0f : -40.0f};
    place("shop_card", at).need<RoundedCardScript>().Setup(packages[i], shop);
  }
  ShopPackageRow offer;
  offer.title = text("Tutorial0_Text") + " " + text("Unlimited_Game_Reward");
  offer.iconPath = "Images/shop/specialOffer";
  offer.stockPerUser = 20;
  offer.usageCount = 8;
  // 90,061 = 86,400 + 3,600 + 60 + 1, so one day, one hour, one minute and one second are left.
  // The check after the picture accepts one or two seconds less, since time runs on while the
  // picture is made.
  offer.endTimeTs = Utils::Now() + 90'061;
  place("special_offer", {0, -460}).need<PackageCard>().Setup(offer, shop);
  picture("shop");
  EXPECT_TRUE(player.sees("01:01:01:00") || player.sees("01:01:00:59"));
}

TEST_P(WidgetTemplates, SmallPopups) {
  auto& voucher = instantiate("voucher_popup", page);
  voucher.need<VoucherPopupScript>().Setup("50 " + text("Coin"), "Images/shop/coins3", {});
  picture("popup-voucher");
  // Otherwise the voucher would still be on the page in the picture of the league popup.
  voucher.destroy();
  instantiate("league_popup", page);
  picture("popup-league");
}

IN_EVERY_LANGUAGE(WidgetTemplates);

}  // namespace
}  // namespace velmora
