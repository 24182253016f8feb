/*
 * Checks the lists that the local player keeps, of games and of tournaments. Push events are
 * applied as plain JSON to entries found by their id, and the tests compare the entry, its
 * neighbours and the player's totals afterwards. Sorting, limits and cleaning up work on the same
 * lists. Time comes from a clock the tests move themselves, so the moments when something expires
 * can be hit to the second.
 */
#include "config/server_flags.h"
#include "features/shop/unlimited_games.h"
#include "support/model_fixture.h"

using namespace velmora;
using enum GameState;

namespace {

struct PlayerLists : ModelTest {
  // Both scores start at 1, so an event that sets 8 and 9 shows in either. An opponent of -1
  // stands for one not found yet.
  static std::shared_ptr<AbstractGame> add(int64_t id, GameState state, int64_t updated = 0,
                                           int64_t opponent = 7) {
    auto game = std::make_shared<AbstractGame>(Json::object({{"id", id},
                                                             {"current_round_number", 1},
                                                             {"state", static_cast<int>(state)},
                                                             {"updated_at", updated},
                                                             {"my_score", 1},
                                                             {"opponent", Json::object({{"id", opponent}})},
                                                             {"opponent_score", 1}}));
    me().AddGame(game);
    return game;
  }
  // All values differ, so a field read into the wrong member is noticed.
  static Json event(int64_t game) {
    return parsed(
               R"({"my_score": 8, "opponent_score": 9, "rank": 3, "new_coin": 77, "new_score": 66, "current_xp": 55})")
        .set("game_id", game);
  }
  static std::vector<int64_t> ids() {
    std::vector<int64_t> list;
    for (const auto& game : me().games) list.push_back(game->id);
    return list;
  }
};

}  // namespace

TEST_F(PlayerLists, EventsMoveGames) {
  struct {
    void (*apply)(const Json&);
    GameState then;
    // Whether the event also brings the player's new coins and experience. The others carry these
    // values too, but must leave the totals alone.
    bool totals;
  } cases[] = {{[](const Json& e) { me().ApplyOpponentFinishedFirst(e); }, CAN_PLAY_SECOND, false},
               {[](const Json& e) { me().SetGameWaitingForOpponent(e); }, WAITING_FOR_OPPONENT_PLAYER, false},
               {[](const Json& e) { me().ApplyGameFinished(e); }, FINISHED, true},
               {[](const Json& e) { me().ApplyOpponentGaveUp(e); }, STATE_OPPONENT_GIVEUP, true},
               {[](const Json& e) { me().ApplyGameExpired(e); }, CAN_PLAY_FIRST, true}};
  for (const auto& c : cases) {
    // A new player for each case, so the coins begin at 0 again.
    LocalPlayer::ResetInstance();
    // The first id is larger than 32 bits can hold and would be cut if it were read as an int on
    // the way.
    auto game = add(5'000'000'000, CAN_PLAY_FIRST), other = add(2, CAN_PLAY_FIRST);
    c.apply(event(game->id));
    EXPECT_EQ(game->state, c.then);
    EXPECT_EQ(game->myScore, 8);
    EXPECT_EQ(game->opponent.score, 9);
    EXPECT_EQ(other->myScore, 1);
    EXPECT_EQ(me().coin->amount, c.totals ? 77 : 0);
    EXPECT_EQ(me().currentXp, c.totals ? 55 : 0);

    c.apply(event(404).set("new_coin", 90));  // a game that isn't listed
    // The totals belong to the player and not to the game, so they are taken over even if the game
    // is unknown.
    EXPECT_EQ(me().coin->amount, c.totals ? 90 : 0);
  }
  // Works on the player left by the last case, with 90 coins. The event lacks its other fields,
  // and the 1000 must not be booked before that is noticed.
  EXPECT_THROW(me().ApplyGameFinished(Json::object({{"game_id", 2}, {"new_coin", 1000}})), JsonError);
  EXPECT_EQ(me().coin->amount, 90) << "an event that can't be read whole changes nothing";
}

TEST_F(PlayerLists, AnOpponentIsFoundAndAnInvitationRefused) {
  auto game = add(1, CAN_PLAY_FIRST, 0, -1);
  me().UpdateGameOpponent(parsed(R"({"game": {"id": 1, "opponent": {"id": 9, "name": "نور"}}})"));
  EXPECT_EQ(game->opponent.username, "نور");
  EXPECT_EQ(me().RemoveGame(Json::object({{"game_id", 1}})), game);
  // The first call handed the game back and took it off the list; the second finds none and
  // returns null.
  EXPECT_FALSE(me().RemoveGame(Json::object({{"game_id", 1}})));
}

TEST_F(PlayerLists, GamesAreSorted) {
  add(1, FINISHED, 100);
  add(2, CAN_PLAY_FIRST, 200);
  add(3, WAITING_FOR_OPPONENT_PLAYER, 150);
  add(4, SYNCHRONIZE, 100);
  add(5, FINISHED, 300);
  add(6, CAN_PLAY_SECOND, 150);
  me().SortGameList();
  // Games the player can act on come first, the one waiting longest in front: 4 (100), 6 (150), 2
  // (200). The others follow with the newest first: 5 (300), 3 (150), 1 (100).
  EXPECT_EQ(ids(), (std::vector<int64_t>{4, 6, 2, 5, 3, 1}));
}

TEST_F(PlayerLists, GamesCountAgainstTheLimits) {
  AppConstants::activeGameLimit = 5;
  // One game for each state, with the state's number as its id, so the ids left at the end tell
  // which states were dropped.
  for (int state = 1; state <= 13; ++state) add(state, static_cast<GameState>(state), 0, state % 2 ? 7 : 8);
  EXPECT_EQ(me().CountActiveGames(), 5);
  EXPECT_EQ(me().CountMyTurnGames(), 3);
  EXPECT_EQ(me().CountActiveGamesWithOpponent(8), 2);
  EXPECT_FALSE(me().CanStartNewGame());
  me().unlimitedGames.expiresAt = now + 60;
  EXPECT_TRUE(me().CanStartNewGame());
  // Exactly at expiresAt the unlimited games are over, and the limit of 5 counts again.
  Clock::advance(60);
  EXPECT_FALSE(me().CanStartNewGame());
  // There is room while 3, 4 and 5 games wait for the player, and none at 6.
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(me().HasRoomForTurnGame());
    add(20 + i, CAN_PLAY_SECOND);
  }
  EXPECT_FALSE(me().HasRoomForTurnGame());
  me().DropCompleted();
  // States 5 to 9 count as completed.
  EXPECT_EQ(ids(), (std::vector<int64_t>{1, 2, 3, 4, 10, 11, 12, 13, 20, 21, 22}));
}

TEST_F(PlayerLists, UnlimitedGamesAreOfferedUntilMidnight) {
  Clock::hold((now - 3 * 3600) * 1000, "Asia/Dubai");  // the device is late, and there it is 02:13:20
  // From 02:13:20 to midnight it is 21:46:40; the 40 seconds don't show in the text.
  EXPECT_EQ(UnlimitedGames::OfferTime(), Utils::FormatRemainingTime(21 * 3600 + 46 * 60, 1));
}

TEST_F(PlayerLists, TournamentsFollowTheirEvents) {
  auto load = parsed(R"([{"id": 1, "status": "WAITING_FOR_PLAYERS", "joined": 3, "size": 10,
                          "players": [{"score": 4, "player": {"id": 7}}, {"score": 2}]}])");
  // The given member is set last and so replaces a default, as remaining_time does for tournament
  // 4.
  auto playing = [&](int64_t id, const char* member, Json value) {
    load.add(
        Json::object({{"id", id}, {"status", "PLAYING"}, {"remaining_time", now + 60}}).set(member, value));
  };
  playing(2, "size", 10);
  playing(3, "my_turn_played", true);
  playing(4, "remaining_time", now - 1);
  me().ParseTournaments(load);
  auto& list = me().tournaments;
  EXPECT_EQ(list[1].status, "PLAYING");
  EXPECT_EQ(list[2].status, "WAITING_FOR_RESULT");
  EXPECT_EQ(list[3].status, "TOURNAMENT_QUEUED_FOR_EXPIRING");

  auto push = parsed(
      R"({"tournament_id": 1, "status": "x", "size": 99, "player": {"score": 3, "player": {"id": 8}}})");
  me().ApplyTournamentPush(push, false);
  // A push moves its tournament to the end of the list. Each later step asks for back() anew,
  // because the next push may move the entries under this reference.
  const auto& now1 = list.back();
  EXPECT_EQ(now1.id, 1);
  EXPECT_EQ(now1.joined, 4);
  // The push's status "x" and size 99 are ignored, and joined goes from 3 to 4. Of the two loaded
  // players only the leader is kept.
  EXPECT_EQ(now1.size, 10);
  EXPECT_EQ(now1.status, "WAITING_FOR_PLAYERS");
  ASSERT_EQ(now1.players.size(), 1u);
  EXPECT_EQ(now1.players[0].player.id, 7) << "the leader stays until somebody is better";
  push.at("player").set("score", 4).set("total_answer_time", 90);
  me().ApplyTournamentPush(push, true);
  EXPECT_EQ(list.back().players[0].player.id, 8) << "as good, and faster";
  // The second argument marks the tournament as full, so joined jumps to its size instead of going
  // from 4 to 5.
  EXPECT_EQ(list.back().joined, 10);
  me().ApplyTournamentPush(push.set("joined", 6), false);
  EXPECT_EQ(list.back().joined, 6) << "a load may have counted them already";

  me().UpdateTournamentGameState(parsed(R"({"tournament_id": 1, "size": 12})"), false, true);
  EXPECT_EQ(list.back().status, "PLAYING");
  // remaining_time is the moment of the end, not a duration.
  EXPECT_EQ(list.back().remaining_time, now + ServerFlags::tournamentTotalTime);
  me().rank = 40;
  me().UpdateTournamentGameState(parsed(R"({"tournament_id": 1, "new_coin": 500, "rank": 2})"), true, false);
  EXPECT_EQ(list.back().status, "FINISHED");
  EXPECT_EQ(me().coin->amount, 500);
  EXPECT_EQ(me().rank, 40) << "the place in a tournament is not the player's rank";
  me().ApplyTournamentPush(Json::object({{"tournament_id", 404}}), true);
  EXPECT_EQ(list.size(), 4u);

  Files::write(Files::dataFolder() + "/TournamentGames/1.bin", "x");
  Files::write(Files::dataFolder() + "/TournamentGames/2.bin", "x");
  me().DeleteFinishedTournamentFiles();
  EXPECT_FALSE(Files::exists(Files::dataFolder() + "/TournamentGames/1.bin"));
  // The files are named after the tournaments. Number 2 is still being played and keeps its file.
  EXPECT_TRUE(Files::exists(Files::dataFolder() + "/TournamentGames/2.bin"));
}
