/*
 * Feeds JSON loads to the one shared player, reached through me(), and checks what its fields,
 * events and rules then hold. Most tests start from the full load in loaded(), which some of them
 * trim or spoil before ParseUser reads it. The flags, constants, language and bar events used here
 * are static, so tests that change them set them back at the end, or the fixture clears them.
 */
#include "config/server_flags.h"
#include "core/push_event_type.h"
#include "net/message_pipe.h"
#include "support/model_fixture.h"
#include "ui/bars/navbar_events.h"

using namespace velmora;

namespace {

struct PlayerModel : ModelTest {
  // The handlers added in the tests capture local counters by reference, and the events are
  // static. Left in place, they would write to dead variables when a later test changes the
  // player.
  ~PlayerModel() override {
    NavbarEvents::OnUpdateView.removeAll();
    NavbarEvents::OnCurrentXpUpdate.removeAll();
  }

  // Holds deliberate variety: game states come as a name, a number and a number in quotes, the
  // third game has no opponent, the clan's title has a line break, and sender 99 has written
  // without sharing a game with the player. Each call parses anew, so a test may change its copy
  // freely.
  static Json loaded() {
    return parsed(R"({
      "player": {"id": 42, "name": "ليلى", "level": 7, "score": 900, "coin": 350, "online": true,
                 "avatar": {"eye_id": 3, "face_id": 62, "hair_id": 11, "special_id": 1, "mouth_id": 67},
                 "clan": {"id": 5, "title": "نجوم\nالليل", "score": 10},
                 "hearts": 3, "last_heart_revived_at": 1699988000, "current_xp": 120, "max_xp": 500, "weekly_score": 30,
                 "weekly_rank": 4, "daily_record": 1, "weekly_record": 2, "all_time_record": 3, "last_score_record": 1,
                 "is_email_verified": false, "username_changed": false, "guest": true, "has_unlimited_games": false,
                 "invitation_code": "ABC123"},
      "friends": [{"id": 7, "name": "سامي", "score": 12}, {"id": 8, "name": "نور"}],
      "block": {"blockers": [1], "blocking": [2, 3]},
      "time": 1700000000, "chat_token": "secret", "email": "", "phone_number": null,
      "games": [{"id": 100, "current_round_number": 0, "state": "CAN_PLAY_SECOND", "updated_at": 50, "my_score": 1,
                 "opponent": {"id": 7, "name": "سامي"}, "opponent_score": 2},
                {"id": 101, "current_round_number": 3, "state": 4, "updated_at": 60, "my_score": 4,
                 "opponent": {"id": 7, "name": "سامي"}, "opponent_score": 5},
                {"id": 102, "current_round_number": 1, "state": "2", "updated_at": 70, "my_score": 0}],
      "unseen_messages_count_by_sender": [{"sender_id": 7, "message_num": 2}, {"sender_id": 99, "message_num": 1}],
      "clan_member": {"role": "OWNER"},
      "booster": {"id": 2, "expire_at": 1700000600},
      "special_event": {"id": 1, "title": "t", "web_url": "u", "starting_time": 1, "ending_time": 2, "bkg_url": "",
                        "frg_url": "", "icon_url": "", "icon_bkg_url": ""},
      "events": [{"type": 8}],
      "is_sale": true,
      "config": {"game": {"GAME_UNLIMITED_COST": 300, "GAME_COST": 400, "GAME_LIMIT": 2, "expiration_threshold": 43200,
                          "GAME_UNLIMITED_DURATION": 0},
                 "unlimited_game_offer_percentage": 30, "unlimited_game_offer_expires_at": 0}
    })");
  }
};

}  // namespace

TEST_F(PlayerModel, IsReadFromAWholeLoad) {
  me().ParseUser(loaded());
  EXPECT_EQ(me().username, "ليلى");
  EXPECT_EQ(me().coin->amount, 350);
  EXPECT_EQ(me().avatar->hair, 11);
  // The line break inside the clan's title has become a space.
  EXPECT_EQ(me().clan->title, "نجوم الليل");
  EXPECT_TRUE(me().IsClanOwner());
  EXPECT_TRUE(me().booster.IsActive);
  EXPECT_TRUE(me().specialEvent);
  EXPECT_FALSE(me().voriPass);
  EXPECT_EQ(me().blocking, (std::vector<int64_t>{2, 3}));
  // This is GAME_COST; GAME_UNLIMITED_COST, which is 300, stands right beside it in the load.
  EXPECT_EQ(AppConstants::extraGameCost, 400);
  // An offer of 30 percent leaves 0.7 of the price.
  EXPECT_DOUBLE_EQ(AppConstants::unlimitedGamePriceFactor, 0.7);

  ASSERT_EQ(me().games.size(), 3u);
  // The tie holds references to the games, so nothing is copied. Dereferencing three of them
  // relies on the size asserted just before.
  const auto& [first, second, third] = std::tie(*me().games[0], *me().games[1], *me().games[2]);
  // The name "CAN_PLAY_SECOND", the number 4 and the text "2" are all understood as states.
  EXPECT_EQ(first.state, GameState::CAN_PLAY_SECOND);
  EXPECT_EQ(second.state, GameState::WAITING_FOR_OPPONENT_PLAYER);
  EXPECT_EQ(third.state, GameState::CAN_PLAY_FIRST);
  EXPECT_EQ(first.opponent.score, 2);
  EXPECT_TRUE(first.opponent.isFriend);
  // Messages are counted by sender, so the two from player 7 show in both games against him. The
  // third game has no opponent yet and keeps -1, not 0.
  EXPECT_EQ(first.unseenMessages, 2);
  EXPECT_EQ(second.unseenMessages, 2);
  EXPECT_EQ(third.unseenMessages, -1);
  EXPECT_EQ(third.opponent.id, -1);
  EXPECT_EQ(third.opponent.username, Localization::GetText("Random_Opponent"));
}

// A screen that hears of it only then would count it once more.
TEST_F(PlayerModel, CountsAMessageOnceThatCameBeforeTheLoad) {
  // The message is already among the two that the load reports for sender 7. The load must
  // therefore drop the held event, and the game must show 2, not 3.
  MessagePipe::CreateEvent(PushEventType::NEW_MESSAGE, Json::object({{"sender", 7}}), false);
  me().ParseUser(loaded());
  EXPECT_FALSE(MessagePipe::RemoveUnresponsiveEvent(PushEventType::NEW_MESSAGE)) << "it is still held";
  EXPECT_EQ(me().games[0]->unseenMessages, 2);
}

TEST_F(PlayerModel, KnowsInANewGameWhatTheOpponentWroteBefore) {
  me().ParseUser(loaded());
  // The load brought one message from 99 and this adds a second, although no game with 99 exists
  // yet. The count has to be kept apart from the games for the new game to start with 2.
  me().CountUnseenMessage(99);
  me().AddGame(std::make_shared<AbstractGame>(parsed(
      R"({"id": 103, "current_round_number": 0, "state": 2, "updated_at": 80, "my_score": 0, "opponent": {"id": 99, "name": "عمر"}, "opponent_score": 0})")));
  EXPECT_EQ(me().games.back()->unseenMessages, 2);
}

TEST_F(PlayerModel, KeepsWhatALaterLoadLeavesOut) {
  me().ParseUser(loaded());
  auto next = loaded();
  // A missing part means two different things. Games and blocks stay as they were, while a missing
  // clan or special event is cleared. Friends stay even though the list is present and empty.
  for (const char* part : {"games", "block", "clan_member", "special_event"}) next.erase(part);
  next.set("friends", Json::array());
  next.at("player").erase("clan");
  me().ParseUser(next);
  EXPECT_EQ(me().friends.size(), 2u);
  EXPECT_EQ(me().games.size(), 3u);
  EXPECT_EQ(me().blockers.size(), 1u);
  EXPECT_TRUE(me().HasNoClan());
  EXPECT_FALSE(me().specialEvent);
}

TEST_F(PlayerModel, RedrawsTheBarWithTheNewLevelsLimit) {
  auto data = loaded();
  data.erase("booster");
  int limit = 0;
  // Reads the limit at the moment of the redraw and keeps the latest reading. It ends at 500 only
  // if max_xp was stored before the last redraw went out.
  NavbarEvents::OnUpdateView.add([&limit] { limit = me().maxXp; });
  me().ParseUser(data);
  EXPECT_EQ(limit, 500);
}

// Whatever stands in place of one value, a load either counts whole or changes nothing.
TEST_F(PlayerModel, TakesAllOrNothing) {
  // Covers null, empty and wrong types, a negative number, numbers far beyond an int, and
  // containers with unexpected contents.
  const Json strange[] = {{},
                          Json(""),
                          Json("x"),
                          Json(-1),
                          Json(true),
                          Json::array(),
                          Json::object(),
                          Json::array({1, Json(), "x"}),
                          Json(1e300),
                          Json(INT64_MAX),
                          Json::object({{"id", 3}})};
  int refused = 0;
  // Walks the load as a tree. `rebuilt` takes a substitute for `part` and returns the whole load
  // around it: for the player's level, the inner function puts the value into a copy of the
  // player, and the outer one puts that copy into a copy of the load. Plain values give both loops
  // below nothing to visit, which ends the recursion.
  std::function<void(const Json&, const std::function<Json(Json)>&)> change = [&](const Json& part,
                                                                                  const auto& rebuilt) {
    for (const auto& value : strange) {
      // Starts each try from a fresh player, so that nothing read by the previous one can hide a
      // half-finished load.
      LocalPlayer::ResetInstance();
      me().username = "before";
      try {
        me().ParseUser(rebuilt(value));
        EXPECT_NE(me().username, "before");
      } catch (const JsonError&) {
        ++refused;
        EXPECT_EQ(me().username, "before");
        // These are the values of a player who has never been loaded. Finding them after a refusal
        // shows that the parser threw before it stored anything.
        EXPECT_TRUE(me().friends.empty() && me().games.empty() && me().id == -1 && me().hearts.amount == 0);
      }
    }
    for (const auto& [name, inner] : part.members())
      change(inner, [&, key = name](Json value) {
        Json copy = part;
        return rebuilt(copy.set(key, std::move(value)));
      });
    for (size_t i = 0; i < part.items().size(); ++i)
      change(part[i], [&, i](Json value) {
        Json copy = part;
        copy.at(i) = std::move(value);
        return rebuilt(copy);
      });
  };
  change(loaded(), [](Json whole) { return whole; });
  // Without this the test would also pass if ParseUser accepted everything and the catch branch
  // never ran.
  EXPECT_GT(refused, 100);
}

TEST_F(PlayerModel, TellsTheNavigationBar) {
  int redraws = 0, animations = 0;
  NavbarEvents::OnUpdateView.add([&redraws] { ++redraws; });
  NavbarEvents::OnCurrentXpUpdate.add([&animations] { ++animations; });
  me().coin->SetAmount(250);
  me().coin->Subtract(75);
  // Setting 250 and taking 75 away redraw the bar once between them; the 10 added next cause the
  // second redraw.
  EXPECT_EQ(redraws, 1);
  me().coin->Add(10);
  EXPECT_EQ(redraws, 2);
  EXPECT_EQ(me().coin->amount, 185);

  me().SetCurrentXp(120);
  EXPECT_EQ(animations, 0) << "the first value is no gain";
  // From 120 to 150 is a gain and animates. Setting 150 again changes nothing and must not.
  me().SetCurrentXp(150);
  me().SetCurrentXp(150);
  EXPECT_EQ(animations, 1);
}

TEST_F(PlayerModel, HandsPendingEventsOverOnce) {
  std::vector<size_t> taken;
  auto inbox = [&taken](const Json& events) { taken.push_back(events.size()); };
  me().ParseUser(loaded());
  // The load came before there was a handler, so its single event waited and is handed over here.
  // The second handler finds nothing left. With a handler in place, the next load delivers
  // straight away.
  me().SetPendingEventsHandler(inbox);
  me().SetPendingEventsHandler(inbox);
  EXPECT_EQ(taken, std::vector<size_t>{1});
  me().ParseUser(loaded());
  EXPECT_EQ(taken.size(), 2u);
}

TEST_F(PlayerModel, HeartsGrowBackWithTime) {
  // The flag is static, so it is switched on again after the cases.
  ServerFlags::sendReloadHeartRequests = false;
  auto& hearts = me().hearts;
  // A heart takes 5400 seconds. After 12000 seconds, 3 hearts have become 5 and 1200 seconds
  // remain; 5399 seconds are one too few. From 4 hearts only one is added, because 5 is the most,
  // and 50000 - 5400 leaves 44600. Nine hearts are already above the limit and stay, and a last
  // heart dated 60 seconds ahead changes nothing.
  struct {
    int amount;
    int64_t since;
    int then;
    int64_t left;  // time already counted towards the next heart
  } cases[] = {
      {3, 12000, 5, 1200}, {0, 5399, 0, 5399}, {4, 50000, 5, 44600}, {9, 12000, 9, 12000}, {2, -60, 2, -60}};
  for (const auto& c : cases) {
    hearts.amount = c.amount;
    hearts.lastHeartRevivedAt = now - c.since;
    // Repeated at the same moment, the calculation must not grant the same time twice.
    for (int second = 0; second < 3; ++second) me().CalculateUserHearts();
    EXPECT_EQ(hearts.amount, c.then) << c.amount;
    EXPECT_EQ(me().computedHearts, c.then);
    EXPECT_EQ(now - me().heartsRegeneratedAt, c.left) << c.amount;
  }
  ServerFlags::sendReloadHeartRequests = true;
}

TEST_F(PlayerModel, HeartsCountAsSoonAsTheyAreOfUse) {
  const bool before = AppConstants::recordTabShowsStatistics;
  me().level = ServerFlags::recordMinLevel;
  for (const auto language : {Language::Ar, Language::Fa, Language::Eng})
    for (const bool recordMode : {true, false}) {
      Localization::currentLanguage = language;
      AppConstants::recordTabShowsStatistics = !recordMode;
      // At the minimum level hearts count whenever the record tab is not used for statistics. With
      // statistics there, they count in Fa alone.
      EXPECT_EQ(me().AreHeartsUnlocked(), recordMode || language == Language::Fa)
          << static_cast<int>(language);
    }
  Localization::currentLanguage = Language::Ar;
  AppConstants::recordTabShowsStatistics = before;
}

TEST_F(PlayerModel, AdvertsFollowAChosenCategory) {
  using enum CategoryInterstitialMode;
  // Sets the static mode before asking, so each line below stands by itself. A category must have
  // been chosen in both active modes; the first-round mode also wants round 1, while the other
  // accepts round 5 as well.
  auto shown = [](CategoryInterstitialMode mode, bool chosen, int round) {
    ServerFlags::pvpInterstitialMode = mode;
    return me().ShouldShowCategoryInterstitial(chosen, round);
  };
  EXPECT_FALSE(shown(INACTIVE, true, 1));
  EXPECT_TRUE(shown(FIRST_ROUND_AFTER_SET_CATEGORY, true, 1));
  EXPECT_FALSE(shown(FIRST_ROUND_AFTER_SET_CATEGORY, true, 2));
  EXPECT_TRUE(shown(ALL_ROUNDS_AFTER_SET_CATEGORY, true, 5));
  EXPECT_FALSE(shown(ALL_ROUNDS_AFTER_SET_CATEGORY, false, 1));
  ServerFlags::pvpInterstitialMode = INACTIVE;
}
