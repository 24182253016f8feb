/*
 * Puts the rows of the game list and the cards of the shop on a stage, fills them through Setup
 * and compares the texts, colours and visible parts with what a player should get. The fixture
 * Cells holds the clock and resets the LocalPlayer afterwards; game() builds the data for a row,
 * and ShopCards adds a shop whose purchases are merely noted. Several tests set up the same row or
 * card more than once, because nothing of an earlier Setup may show through.
 */
#include "config/server_flags.h"
#include "core/clock.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "engine/stage_fixture.h"
#include "model/local_player.h"
#include "ui/cells/game_cells.h"
#include "ui/cells/rounded_card.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

struct Cells : StageTest {
  Player player{0.25f};
  // The one instance of the process: what a test writes here, such as blocking or booster, would
  // reach the next test if the destructor didn't reset it.
  LocalPlayer& me = LocalPlayer::GetInstance();

  Cells() {
    // Both clocks stand at the same moment, here in milliseconds and below in seconds, so that
    // texts about elapsed time don't depend on when the test runs.
    Clock::hold(1'700'000'000'000, "Asia/Dubai");
    Utils::SetServerTime(1'700'000'000);
  }
  ~Cells() override {
    // Runs after the body of each test, so an error gathered along the way fails the test even if
    // the body doesn't ask for it.
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    LocalPlayer::ResetInstance();
  }
  static std::string text(const char* key) { return Localization::GetText(key); }
};

std::shared_ptr<AbstractGame> game(GameState state, int mine = 9, int theirs = 7) {
  auto made = std::make_shared<AbstractGame>(Json());
  made->id = 41;
  made->state = state;
  made->myScore = mine;
  // 3661 s before the held time, that is 1 hour, 1 minute and 1 second. After a further 120 s it
  // is 3781 s, so the row then has to say 3 minutes.
  made->updatedAt = 1'700'000'000 - 3661;
  made->opponent.id = 7;
  made->opponent.username = "سلمى";
  made->opponent.level = 12;
  made->opponent.score = theirs;
  return made;
}

TEST_F(Cells, ARunningGameShowsItselfAndOpensAtATap) {
  auto& cell = instantiate("game_cell", root).need<PVPCellScript>();
  auto opened = std::make_shared<int64_t>(0);
  cell.Setup(game(GameState::CAN_PLAY_FIRST), [opened](std::shared_ptr<AbstractGame> g) { *opened = g->id; });
  player.step();
  for (const char* shown : {"سلمى", "9", "7", "12", "You", "Opponent"})
    EXPECT_TRUE(player.sees(shown)) << shown;
  EXPECT_EQ(cell._timer->text(), Utils::Ago("1 " + text("Hour") + " 1 " + text("Minute")));
  Clock::advance(120);
  player.step();
  EXPECT_EQ(cell._timer->text(), Utils::Ago("1 " + text("Hour") + " 3 " + text("Minute")));
  player.tap("سلمى");
  EXPECT_EQ(*opened, 41);
  // With an empty handler the tap has nothing to call. It must pass without an error, which the
  // fixture's destructor looks for.
  cell.Setup(game(GameState::CAN_PLAY_FIRST), {});
  player.tap("سلمى");
  cell.ChangeBackgroundImage();
  EXPECT_TRUE(cell.buttonBackground->texture());
}

TEST_F(Cells, UnseenMessagesAreCountedUnlessTheirSenderIsBlocked) {
  auto& cell = instantiate("game_cell", root).need<PVPCellScript>();
  auto shown = game(GameState::CAN_PLAY_FIRST);
  auto badge = [&] {
    cell.UpdateUnseenMessagesBadge();
    return cell.unseenMessagesCount->node().shown() ? cell.unseenMessagesCount->text() : "";
  };
  cell.Setup(shown, {});
  EXPECT_EQ(badge(), "");  // not counted yet
  shown->unseenMessages = 3;
  EXPECT_EQ(badge(), "3");
  // A negative count leaves the badge as it was; the Setup that follows, still with -1, hides it.
  shown->unseenMessages = -1;
  EXPECT_EQ(badge(), "3");
  cell.Setup(shown, {});
  EXPECT_EQ(badge(), "");
  shown->unseenMessages = 3;
  // 7 is the id that game() gives the opponent. The count is 3 again, so only the block can hide
  // the badge.
  me.blocking = {7};
  EXPECT_EQ(badge(), "");
}

TEST_F(Cells, AnOpponentWhoHasNotAcceptedHasNoFace) {
  auto& cell = instantiate("game_cell_waiting", root).need<OpponentTurnGameScript>();
  // Back and forth on one cell, since each Setup has to undo the other state as well.
  for (bool waiting : {true, false, true}) {
    cell.Setup(game(waiting ? GameState::WAITING_FOR_ACCEPTION : GameState::WAITING_FOR_OPPONENT_PLAYER), {});
    EXPECT_EQ(cell.avatar->node().active(), !waiting);
    EXPECT_EQ(cell._waitingImage->active(), waiting);
  }
}

// One row for all, as a pool gives it.
TEST_F(Cells, AFinishedGameTellsItsResult) {
  auto& cell = instantiate("game_cell_finished", root).need<FinishedGameScript>();
  const Color won = ThemeColors::GetOrange(8), lost = ThemeColors::GetRed(1), tie = ThemeColors::GetBlue(1);
  // Games with and without a status text alternate, so each Setup has to swap the status field and
  // the score field. The state outweighs the score: at 1 to 2 the player still wins if the
  // opponent gave up or ran out of time. Equal scores are a tie at 10 to 10 but a win at 190 to
  // 190.
  const struct {
    GameState state;
    int mine, theirs;
    const char* result;
    Color color;
    // Empty where the row shows the score instead.
    std::string status;
  } games[] = {
      {GameState::FINISHED, 18, 17, "You_Win", won},
      {GameState::GIVE_UP, 1, 2, "Give_Up", lost, text("You_Give_Up")},
      {GameState::FINISHED, 3, 4, "You_Lose", lost},
      {GameState::STATE_OPPONENT_GIVEUP, 1, 2, "You_Win", won, text("Opponent_Give_Up")},
      {GameState::FINISHED, 10, 10, "We_You_Tie", tie},
      {GameState::I_EXPIRED, 1, 2, "You_Lose", lost, text("Your_Time_Is_Up")},
      {GameState::FINISHED, 190, 190, "You_Win", won},
      {GameState::OPPONENT_EXPIRED, 1, 2, "You_Win", won, "انتهى وقت سلمى"},
      {GameState::NOT_SYNCHRONIZE, 5, 6, "", won},
  };
  for (const auto& each : games) {
    cell.Setup(game(each.state, each.mine, each.theirs), {});
    EXPECT_EQ(cell._resultText->text(), text(each.result));
    // NOT_SYNCHRONIZE has no result key, so the colour in its entry is not compared.
    if (*each.result) {
      EXPECT_EQ(cell._resultText->color(), each.color) << each.result;
    }
    EXPECT_EQ(cell._statusField->shown(), !each.status.empty());
    EXPECT_EQ(cell._scoreField->shown(), each.status.empty());
    if (!each.status.empty()) {
      EXPECT_EQ(cell._statusText->text(), each.status);
    }
  }
}

struct ShopStandIn : ShopPage {
  std::vector<std::string> bought;
  void Setup(bool) override {}
  void Purchase(const ShopPackageRow& package, RoundedCardScript*) override { bought.push_back(package.id); }
};

struct ShopCards : Cells {
  ShopStandIn& shop = root.add<ShopStandIn>();

  RoundedCardScript& card(const ShopPackageRow& package) {
    auto& made = instantiate("shop_card", root).need<RoundedCardScript>();
    // The place follows from the number of root's children, the new card included: with one child
    // y is -400, with two it is 0. Cards of one test thus have their centres 400 apart, and a tap
    // on one aims beside the others.
    made.node().setPosition({0, static_cast<float>(root.childCount()) * 400 - 800});
    made.Setup(package, shop);
    player.step();
    return made;
  }
  static ShopPackageRow fromServer(const char* type, double payable, const char* more = "") {
    // The extra members are pasted in after end_time_ts and so have to bring their own leading
    // comma. std::to_string writes six decimals, 20 as 20.000000, so the card has to drop the
    // fraction; 12'500'000 must not turn into 1.25e+07 either.
    const std::string text = std::string(R"({"id": "p1", "sequence_id": 3, "package_identifier": null,
        "title": "1200 عملة", "image_url": "", "price": 20, "price_type": "CASH", "stock_per_user": -1,
        "usage_count": 0, "end_time_ts": 0)") +
                             more + R"(, "package_type": ")" + type + R"(", "payable_price": )" +
                             std::to_string(payable) + "}";
    return ShopPackageRow(Json::parse(text).value());
  }
  static ShopPackageRow booster(int id) {
    ShopPackageRow made("b", "BOOSTERS", "ضعف الخبرة ليوم", "", 0, 300, 0, "");
    // The card is in use when this number equals me.booster.ID.
    made.sequenceId = id;
    return made;
  }
};

TEST_F(ShopCards, ShowWhatOneGetsAndPays) {
  auto& plain = card(fromServer("coins", 20));
  EXPECT_EQ(plain._amount->text(), "1200 عملة");
  EXPECT_EQ(plain._price->text(), "20 درهم");
  EXPECT_FALSE(plain._saleTag->active());
  player.tap(plain.node());
  EXPECT_EQ(shop.bought, std::vector<std::string>{"p1"});

  auto& cheaper = card(fromServer("coins", 16, R"(, "discount": 20, "discount_type": "PERCENTAGE")"));
  EXPECT_EQ(cheaper._saleAmountText->text(), "20٪ " + text("Discount"));
  EXPECT_EQ(cheaper._discountedPriceText->text(), "20");
  EXPECT_EQ(cheaper._newPriceText->text(), "16 درهم");
  EXPECT_FALSE(cheaper._priceBkg->active());

  // Price and payable price are both 20 here. The gain lies in the items: 2 of the final 12 hearts
  // are extra, hence the +2.
  auto& more = card(fromServer(
      "hearts", 20,
      R"(, "items": [{"coin": {}, "heart": {"discount_type": "NUMERICAL", "discount": 2, "final_value": 12}}])"));
  EXPECT_EQ(more._newAmount->text(), "12 " + text("Heart"));
  EXPECT_EQ(more._saleAmountText->text(), "+2 " + text("Heart"));
  EXPECT_TRUE(more._priceBkg->active());
  EXPECT_FALSE(more._amount->node().active());

  EXPECT_EQ(card(fromServer("coins", 12'500'000))._newPriceText->text(), "12500000 درهم");

  more.Setup(fromServer("coins", 20), shop);  // nothing of the offer stays
  EXPECT_FALSE(more._saleTag->active());
  EXPECT_TRUE(more._amount->node().active());
}

TEST_F(ShopCards, OneBoosterIsInUse) {
  auto& first = card(booster(1));
  EXPECT_EQ(first._price->text(), "300 " + text("coin"));
  me.booster.ID = 1;
  first.Setup(booster(1), shop);
  EXPECT_EQ(first._price->text(), text("IN_USE"));
  EXPECT_EQ(first._cardBackground->color(), ThemeColors::GetRed(6));
  player.tap(first.node());
  EXPECT_TRUE(shop.bought.empty());
  me.booster.ID = 2;
  // Setting up the second card is enough to give the first its price and colour back, though the
  // first isn't set up again.
  auto& second = card(booster(2));
  EXPECT_EQ(shop.ActiveBoosterItem, &second);
  EXPECT_EQ(first._price->text(), "300 " + text("coin"));
  EXPECT_EQ(first._cardBackground->color(), ThemeColors::GetBlue(4));
  player.tap(first.node());
  EXPECT_EQ(shop.bought.size(), 1u);
  me.booster.UpdateStatus(0);
  second.CheckAndUpdateBoosterItem();
  EXPECT_EQ(second._price->text(), "300 " + text("coin"));
}

}  // namespace
}  // namespace velmora
