/*
 * Checks the model of a single quiz game without a running match: reading it from JSON, opening
 * rounds, changing state, recalling stored answers, charging hints and naming the winner. The
 * helpers build JSON like the server's, show turns it into the current game, and snapshot produces
 * the stored form of a round by playing it on a real RoundModel. Tests on storage save such a
 * snapshot and load it back through the game. All games built by gameJson have the id 70, so
 * stored answers and marks of one case would be found by the next unless they are overwritten or
 * deleted.
 */
#include "core/cipher/aes_cipher.h"
#include "core/cipher/payload_cipher.h"
#include "engine/preferences.h"
#include "model/games/unsent_round.h"
#include "support/model_fixture.h"

using namespace velmora;
using enum GameState;

namespace {

// A round as the server sends it. Question i of round n has the id 10 * n + i, and its second choice is
// right.
Json round(int number, std::array<int, 3> mine, std::optional<std::array<int, 3>> theirs = {}) {
  Json questions = Json::array();
  // Turns choices into the result list of one player. A choice of 2 gets status 1, another
  // positive choice -1, and 0 or less gets 0: {2, 1, -1} becomes 1, -1, 0.
  auto results = [number](const std::array<int, 3>& choices) {
    Json list = Json::array();
    for (int i = 0; i < 3; ++i) {
      int choice = choices[static_cast<size_t>(i)], status = choice == 2 ? 1 : choice > 0 ? -1 : 0;
      list.add(Json::object({{"status", status}, {"answer", choice}, {"question_id", 10 * number + i}}));
    }
    return list;
  };
  for (int i = 0; i < 3; ++i)
    questions.add(Json::object({{"id", 10 * number + i},
                                {"question", "?"},
                                {"choices", Json::array({"a", "b", "c", "d"})},
                                {"answer", "2"},
                                {"category_id", 161},
                                {"type", "text"}}));
  // The id of round 1 is thus 701, which the hand-written JSON in StoredAnswersReturnToTheirRound
  // relies on.
  auto json = Json::object({{"id", 700 + number},
                            {"number", number},
                            {"category", Json::object({{"id", 161}, {"title", "sent"}})},
                            {"questions", questions},
                            {"my_results", results(mine)}});
  // Without theirs the key is left out, which differs from passing kNotPlayed: that sends three
  // results with status 0. MovesOnAfterARound tests both forms.
  if (theirs) json.set("opponent_results", results(*theirs));
  return json;
}

constexpr std::array<int, 3> kNotPlayed = {-1, -1, -1};

// The current round number follows from the number of rounds, so a game without rounds says 0. A
// test that needs another number has to set it afterwards.
Json gameJson(GameState state, std::vector<Json> rounds, int myScore = 0, int opponentScore = 0) {
  return Json::object({{"id", 70},
                       {"current_round_number", static_cast<int>(rounds.size())},
                       {"state", static_cast<int>(state)},
                       {"updated_at", 5},
                       {"my_score", myScore},
                       {"opponent", Json::object({{"id", 9}, {"name", "نور"}})},
                       {"opponent_score", opponentScore},
                       {"rounds", Json::array(std::move(rounds))}});
}

struct GameModel : ModelTest {
  // Replaces the current game of the whole program; the returned pointer shares it with
  // CurrentGameHolder.
  static std::shared_ptr<PvpGame> show(const Json& json) {
    return CurrentGameHolder::Game = std::make_shared<PvpGame>(json);
  }
  // Rounds that both sides have finished, each with two right answers for the player and one for
  // the opponent.
  static std::vector<Json> played(int rounds) {
    std::vector<Json> list;
    for (int i = 1; i <= rounds; ++i) list.push_back(round(i, {2, 2, 1}, {{2, 1, 1}}));
    return list;
  }
  // What the round screen leaves after these choices.
  static Json snapshot(int number, std::vector<int> choices) {
    // Uses the model's own BuildRoundState, so the tests follow the stored format when it changes.
    RoundModel played;
    played.ParseRoundData(round(number, kNotPlayed));
    for (int choice : choices) {
      // The answer has to be filled in before currentQuestion moves on. After {2, 1} the index is
      // 2, the next question to play; after three choices it is 3, past the end, so more than
      // three can't be given.
      auto& answer = played.CurrentQuestion()->myAnswer;
      answer.choice = choice;
      answer.status = choice == 2 ? AnswerStatus::correctAnswer : AnswerStatus::wrongAnswer;
      answer.rate = 4;
      ++played.currentQuestion;
    }
    return played.BuildRoundState();
  }
};

}  // namespace

TEST_F(GameModel, ReadsTheSameGameTwiceAsOne) {
  auto json =
      gameJson(CAN_PLAY_SECOND, {round(1, {2, 2, 2}, {{1, 1, 2}}), round(2, kNotPlayed, {{2, 2, 1}})}, 3, 1);
  auto game = show(json);
  // The constructor has parsed the same JSON already. A second parse must replace the rounds, not
  // append them, or there would be four.
  game->ParseGame(json);
  EXPECT_EQ(game->rounds.size(), 2u);
  EXPECT_EQ(game->opponent.score, 1);
  EXPECT_EQ(game->currentRoundIndex, 1u);
  // The second question of round 2: the opponent chose 2 there, which is right, and the player
  // nothing.
  const auto& question = game->CurrentRound()->questions[1];
  EXPECT_TRUE(question.IsCorrectAnswer(2));
  EXPECT_FALSE(question.myAnswer.isPlayed());
  EXPECT_EQ(question.opponentAnswer->status, AnswerStatus::correctAnswer);
  EXPECT_EQ(game->CurrentRound()->category->title(), Localization::GetText("History"))
      << "the table's title counts";

  // The damage sits in the last question of the last round, so parsing fails only after nearly
  // everything has been read. Neither the new score of 50 nor half a list of rounds may remain
  // then.
  auto broken = json;
  broken.at("rounds").at(1).at("questions").at(2).erase("choices");
  EXPECT_THROW(game->ParseGame(broken.set("my_score", 50)), JsonError);
  EXPECT_EQ(game->rounds.size(), 2u);
  EXPECT_EQ(game->myScore, 3);
}

TEST_F(GameModel, OpensARoundOnlyWhenItIsThePlayersToOpen) {
  auto open = round(2, kNotPlayed);
  struct {
    const char* what;
    GameState state;
    std::vector<Json> rounds;
    // The number of rounds after the check. It grows by one only if the player is to open, the
    // last round has been played and there are fewer than six.
    size_t then;
  } cases[] = {{"new game", CAN_PLAY_FIRST, {}, 1},
               {"others begin", WAITING_FOR_OPPONENT_PLAYER, {}, 0},
               {"after a whole round", CAN_PLAY_FIRST, played(1), 2},
               {"its category is chosen already", CAN_PLAY_FIRST, {played(1)[0], open}, 2},
               {"the opponent's turn", WAITING_FOR_OPPONENT_PLAYER, played(2), 2},
               {"all are played", CAN_PLAY_FIRST, played(6), 6}};
  for (const auto& c : cases) {
    auto game = show(gameJson(c.state, c.rounds));
    game->LoadFromGameDB();
    game->CheckForNewRound();
    EXPECT_EQ(game->rounds.size(), c.then) << c.what;
  }
}

TEST_F(GameModel, MovesOnAfterARound) {
  // A game in which the player has just answered the given round as second, with the opponent's
  // two right answers in it.
  auto second = [](int rounds) {
    auto list = played(rounds - 1);
    list.push_back(round(rounds, {2, 2, 2}, {{2, 1, 2}}));
    return list;
  };
  auto first = played(1);
  first.push_back(round(2, {2, 2, 2}));
  auto opponentIsPlaying = played(1);
  opponentIsPlaying.push_back(round(2, {2, 2, 2}, kNotPlayed));
  struct {
    const char* what;
    GameState state;
    std::vector<Json> rounds;
    GameState sent;
    // The opponent starts with 10. Points of the last round are added only when the player has
    // answered second: 10 + 2 = 12. In the first round the total is that round's alone, 2.
    int opponentScore;
  } cases[] = {{"opened it", CAN_PLAY_FIRST, first, WAITING_FOR_OPPONENT_PLAYER, 10},
               {"opponent has begun", CAN_PLAY_FIRST, opponentIsPlaying, WAITING_FOR_OPPONENT_PLAYER, 10},
               {"answered it", CAN_PLAY_SECOND, second(3), CAN_PLAY_FIRST, 12},
               {"answered the last", CAN_PLAY_SECOND, second(6), FINISHED, 12},
               {"answered the first", CAN_PLAY_SECOND, second(1), CAN_PLAY_FIRST, 2}};
  for (const auto& c : cases) {
    auto game = show(gameJson(c.state, c.rounds, 0, 10));
    // The list holds an object of its own for the same game, and ChangeState has to move both.
    me().games = {std::make_shared<AbstractGame>(gameJson(c.state, {}))};
    game->ChangeState(false);
    EXPECT_EQ(game->state, c.sent) << c.what;
    EXPECT_EQ(me().games[0]->state, c.sent);
    EXPECT_EQ(game->opponent.score, c.opponentScore) << c.what;

    // The same by way of a request that failed first.
    game = show(gameJson(c.state, c.rounds, 0, 10));
    game->ChangeState(true);
    // A repeated failure must change nothing more. The later success still has to tell whether the
    // player opened the round or answered it, though the state is SYNCHRONIZE by now, and has to
    // add the opponent's points just once.
    game->ChangeState(true);
    EXPECT_EQ(game->state, SYNCHRONIZE);
    game->ChangeState(false);
    EXPECT_EQ(game->state, c.sent) << c.what;
    EXPECT_EQ(game->opponent.score, c.opponentScore) << c.what;
  }
}

TEST_F(GameModel, StoredAnswersReturnToTheirRound) {
  // The last three fields are expected after loading. Stored answers count only if they belong to
  // this player and to the current round, and if that round is still to be played; a complete set
  // means that it waits to be sent.
  struct {
    const char* what;
    GameState state;
    std::vector<Json> rounds;
    Json stored;
    GameState then;
    int myScore;
    size_t question;
  } cases[] = {{"half-way",
                CAN_PLAY_SECOND,
                {round(1, kNotPlayed, {{2, 2, 2}})},
                snapshot(1, {2, 1}),
                CAN_PLAY_SECOND,
                1,
                2},
               {"complete",
                CAN_PLAY_SECOND,
                {round(1, kNotPlayed, {{2, 2, 2}})},
                snapshot(1, {2, 1, 2}),
                SYNCHRONIZE,
                2,
                3},
               {"the opponent's, who has used this phone before",
                CAN_PLAY_SECOND,
                {round(1, kNotPlayed, {{2, 2, 2}})},
                Json(snapshot(1, {2, 1})).set("player_id", 4711),
                CAN_PLAY_SECOND,
                0,
                0},
               {"of the round before",
                CAN_PLAY_FIRST,
                {played(1)[0], round(2, kNotPlayed)},
                snapshot(1, {2, 2, 1}),
                CAN_PLAY_FIRST,
                0,
                0},
               {"sent already",
                WAITING_FOR_OPPONENT_PLAYER,
                {round(1, {2, 2, 1})},
                snapshot(1, {2, 2, 1}),
                WAITING_FOR_OPPONENT_PLAYER,
                0,
                0},
               {"the game is over", I_EXPIRED, {round(1, kNotPlayed)}, snapshot(1, {2, 2}), I_EXPIRED, 0, 0},
               {"too many",
                CAN_PLAY_FIRST,
                {round(1, kNotPlayed)},
                parsed(R"({"is_category_set": true, "round_id": 701, "current_question_num": -4, "answers": [
                  {"question_number": 1, "answer": 2, "status": 1}, {"question_number": 4, "answer": 2, "status": 1},
                  {"question_number": 2, "answer": 2, "status": 1}]})"),
                CAN_PLAY_FIRST,
                1,
                0},
               {"nonsense", CAN_PLAY_FIRST, {round(1, kNotPlayed)}, Json(3), CAN_PLAY_FIRST, 0, 0}};
  for (const auto& c : cases) {
    // The server's score is 0 here, so myScore shows just the points recalled from the store: {2,
    // 1, 2} gives 2.
    auto game = show(gameJson(c.state, c.rounds));
    game->AsyncSaveToGameDB(c.stored);
    game->LoadFromGameDB();
    EXPECT_EQ(game->state, c.then) << c.what;
    EXPECT_EQ(game->myScore, c.myScore) << c.what;
    EXPECT_EQ(game->CurrentRound()->currentQuestion, c.question) << c.what;
    game->DeleteLocalData();
  }
}

TEST_F(GameModel, AnUnsentRoundIsListedUntilTheServerHasIt) {
  // A listed game has no rounds, so the round number that the stored answers are compared with is
  // set by hand.
  const auto second = [](int number) {
    return gameJson(CAN_PLAY_SECOND, {}, 7).set("current_round_number", number);
  };
  struct {
    const char* what;
    Json listed, stored;
    GameState then;
    // Begins at 7 and gains the stored right answers, 7 + 2 = 9 for a complete round. If the
    // server is already at round 4, its 7 includes round 3, and adding the answers again would
    // count them twice.
    int myScore;
  } cases[] = {{"complete", second(3), snapshot(3, {2, 1, 2}), SYNCHRONIZE, 9},
               {"half-way", second(3), snapshot(3, {2}), CAN_PLAY_SECOND, 8},
               {"only its reply was lost", second(4), snapshot(3, {2, 1, 2}), CAN_PLAY_SECOND, 7},
               {"the opponent's, who has used this phone before", second(3),
                Json(snapshot(3, {2, 1, 2})).set("player_id", 4711), CAN_PLAY_SECOND, 7}};
  for (const auto& c : cases) {
    AbstractGame listed(c.listed);
    // A passing PvpGame is enough to store the answers, since RecallRound finds them by the id of
    // the listed game.
    PvpGame(c.listed).AsyncSaveToGameDB(c.stored);
    RecallRound(listed);
    EXPECT_EQ(listed.state, c.then) << c.what;
    EXPECT_EQ(listed.myScore, c.myScore) << c.what;
    listed.DeleteLocalData();
  }
}

TEST_F(GameModel, StoredRoundsAreEncryptedAndMayBeDamaged) {
  auto game = show(gameJson(CAN_PLAY_FIRST, {round(1, kNotPlayed)}));
  auto& table = GameDB::GetInstance();
  game->AsyncSaveToGameDB(snapshot(1, {2}));
  auto first = table.GetDataById(70).value();
  game->AsyncSaveToGameDB(snapshot(1, {2}));
  auto second = table.GetDataById(70).value();
  // The same state saved twice must not give the same bytes.
  EXPECT_NE(first, second);
  EXPECT_EQ(AesCipher::Decrypt(first, Settings::text("storage.gameKey")), snapshot(1, {2}).dump());

  // Empty, too short, cut off and foreign data. The undamaged entry holds one answer and would set
  // currentQuestion to 1, so 0 shows that nothing was taken from it.
  for (auto damaged : {std::string(), std::string("short"), second.substr(0, 40), std::string(64, 'x')}) {
    table.SaveData(70, [damaged] { return damaged; });
    game->LoadFromGameDB();
    EXPECT_EQ(game->CurrentRound()->currentQuestion, 0u);
  }
}

TEST_F(GameModel, AMarkWithoutAQuestionCostsNothing) {
  // No round at all, or one that is played to its end: in neither case is there a question to
  // lose, yet the callback must come and the mark must go.
  for (auto rounds : {std::vector<Json>{}, played(1)}) {
    auto game = show(gameJson(CAN_PLAY_FIRST, rounds));
    Preferences::setInt("isRoundSuspended70", LocalPlayer::GetInstance().id);
    game->LoadFromGameDB();
    bool ready = false;
    game->ResumeSuspendedRound([&ready] { ready = true; });
    EXPECT_TRUE(ready);
    EXPECT_FALSE(Preferences::has("isRoundSuspended70"));
  }
}

TEST_F(GameModel, HintsCostMoreEachTime) {
  AppConstants::hintPriceTable = {{HintType::freezeTime, 30}, {HintType::removeTwoWrong, 40}};
  auto game = show(gameJson(CAN_PLAY_FIRST, {round(1, kNotPlayed)}));
  auto& played = *game->CurrentRound();
  // Each type of hint counts its own uses. The first freezeTime costs 30 and the second 2 * 30 =
  // 60, while removeTwoWrong between them still costs its plain 40.
  EXPECT_EQ(played.UseHint(HintType::freezeTime), 30);
  played.currentQuestion = 1;
  EXPECT_EQ(played.UseHint(HintType::removeTwoWrong), 40);
  played.currentQuestion = 2;
  EXPECT_EQ(played.UseHint(HintType::freezeTime), 60);
  EXPECT_EQ(played.BuildRoundState()["answers"][2]["hint"], Json("1"));
  EXPECT_FALSE(played.BuildRoundState()["answers"][0].has("reason_id"));
}

TEST_F(GameModel, KnowsWhoWon) {
  me().id = 42;
  struct {
    GameState state;
    int mine, theirs;
    // The player is 42 and the opponent 9. Giving up or expiring decides against the score, a tie
    // names the player, and a running game has no winner.
    const char *how, *winner;
  } cases[] = {{FINISHED, 5, 4, "Win or Lose", "42"},
               {FINISHED, 3, 4, "Win or Lose", "9"},
               {FINISHED, 4, 4, "Tie", "42"},
               {GIVE_UP, 5, 1, "GiveUp", "9"},
               {OPPONENT_EXPIRED, 1, 5, "Expire", "42"},
               {CAN_PLAY_FIRST, 1, 5, "Playing", ""}};
  for (const auto& c : cases) {
    auto result = show(gameJson(c.state, {}, c.mine, c.theirs))->CreateFinishedGameData();
    EXPECT_EQ(result.finishingState, c.how);
    EXPECT_EQ(result.winnerId, c.winner);
    // The winner's own score, not the higher one: with GIVE_UP at 5 to 1 it is "1".
    auto score = result.winnerId.empty() ? "" : std::to_string(result.winnerId == "42" ? c.mine : c.theirs);
    EXPECT_EQ(result.winnerScore, score);
  }
}
