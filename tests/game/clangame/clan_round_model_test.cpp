/*
 * Checks how a clan round moves between server JSON, the model and the copy kept on the device. A
 * test usually plays some steps on a round from begun, drops it, and then builds a ClanGame
 * through open, which combines the server's round with the kept copy. The copy belongs to one
 * round and one player, and it goes away once the server has the results or the game is over. The
 * remaining tests cover statuses, news about other players and the counting of scores without any
 * copy.
 */
#include "core/cipher/digest.h"
#include "engine/preferences.h"
#include "model/clan/clan_game.h"
#include "support/model_fixture.h"

using namespace velmora;
using enum ClanRoundStatus;

namespace {

constexpr int64_t kMe = 7, kOther = 8, kRound = 3001;

// A played answer is 2 - status, so statuses 1, 0 and -1 become answers 1, 2 and 3, and 1 is the
// right one in question. Unplayed answers are -1 whatever their status.
Json answers(std::initializer_list<int> statuses, bool played = true) {
  Json list = Json::array();
  for (const int status : statuses)
    list.add(Json::object({{"status", status}, {"answer", played ? 2 - status : -1}}));
  return list;
}

// The choice in quotation marks makes sure that characters which need escaping survive saving.
// "answer" counts from 1 while RecordAnswer counts from 0, so RecordAnswer(0) is right here.
Json question(int64_t id) {
  return Json::object({{"id", id},
                       {"question", "ما عاصمة المغرب؟"},
                       {"category_id", 3},
                       {"type", "text"},
                       {"choices", Json::array({"الرباط", "فاس", "\"طنجة\"", "أغادير"})},
                       {"answer", 1},
                       {"time", 20},
                       {"answer_percentage", Json::array({60, 10, 20, 10})}});
}

// A round as the game's page gets it. Players of 0 haven't come yet.
Json round(int64_t ours, const Json& myResults, int64_t theirs = 0, const Json& theirResults = {}) {
  auto json = Json::object({{"id", kRound},
                            {"number", 1},
                            {"category_id", 3},
                            {"my_results", myResults},
                            {"opponent_results", theirResults}});
  if (ours) json.set("our_player", Json::object({{"id", ours}, {"name", "ليلى"}}));
  if (theirs) json.set("opponent_player", Json::object({{"id", theirs}, {"name", "سامي"}}));
  return json;
}

// The rounds used below can't add up to 57 and 49, so a test can tell a score taken from the
// server from one that was counted.
Json gameWith(const std::vector<Json>& rounds, const char* state = "PLAYING") {
  auto game = Json::object({{"id", 31},
                            {"updated_at", 0},
                            {"my_score", 57},
                            {"opponent_score", 49},
                            {"state", state},
                            {"opponent", Json::object({{"id", 5}, {"title", "الصقور"}})},
                            {"created_at", 0},
                            {"ending_time", 0},
                            {"rounds", Json::array(rounds)}});
  return Json::object({{"game", game}});
}

// The models alone. Whoever opens a game finds what an earlier run of the program has kept of its rounds.
struct ClanRound : ModelTest {
  const Json unplayed = answers({0, 0, 0}, false);

  ClanRound() {
    // The table is static; emptying it first keeps prices set elsewhere out of these tests.
    AppConstants::hintPriceTable.clear();
    AppConstants::SetDefaultHintPrices();
    me().id = kMe;
  }
  std::shared_ptr<ClanRoundModel> begun(int64_t player = kMe) const {
    auto dealt = round(player, unplayed);
    dealt.set("questions", Json::array({question(901), question(902), question(903)}));
    return std::make_shared<ClanRoundModel>(dealt, false);
  }
  // The JSON from round has no questions, so questions found in an opened game's round come from
  // the kept copy.
  static ClanGame open(const Json& round, const char* state = "PLAYING") {
    return ClanGame(gameWith({round}, state), AbstractClanModel());
  }
  // Spells out kRound and kMe, so it has to change with them. A copy of kOther's has a different
  // name.
  static std::string kept() { return Files::dataFolder() + "/" + Digest::sha256("3001-7"); }
};

}  // namespace

TEST_F(ClanRound, KeepsEachStepOfThePlayer) {
  auto played = begun();
  played->AdvanceQuestion();
  played->UseHint(HintType::freezeTime);
  played->RecordAnswer(0);
  // These are set directly on the answer, with no call that saves them; they have to reach the
  // file with a later step.
  played->GetLastAnswer().rate = -1;
  played->GetLastAnswer().reasonId = 4;
  played->AdvanceQuestion();
  played->UseHint(HintType::freezeTime);
  played = nullptr;  // the program ends, with the second question open
  // The questions must not be readable as plain text in the file.
  EXPECT_EQ(Files::read(kept()).value().find("choices"), std::string::npos);

  const std::string former = Files::dataFolder() + "/ClanRounds/3001-7.bin";  // of earlier versions
  // Moves the copy to its former place, so the game opened next can find it only there.
  Files::write(former, Files::read(kept()).value());
  Files::remove(kept());
  const auto again = open(round(kMe, unplayed, kOther, answers({1, 1, 1}))).rounds[0];
  EXPECT_EQ(again->GetOurStatus(), HALF_DONE);
  EXPECT_EQ(again->GetOpponentStatus(), PLAYED) << "the other side is as the server says";
  EXPECT_EQ(again->currentQuestionNumber, 2) << "whoever leaves has had the question";
  EXPECT_EQ(again->CountMyCorrectAnswers(), 1);
  EXPECT_EQ(again->myResults[0].rate, -1);
  EXPECT_EQ(again->myResults[0].reasonId, 4);
  EXPECT_EQ(again->myResults[1].choice, ClanRoundModel::PLAYING_CHOICE);
  // The price grows by 30 with each use: 30, then 60, and 90 for the next. The other hint keeps
  // its own price of 40.
  EXPECT_EQ(again->usedCoins, 30 + 60);
  EXPECT_EQ(again->HintCost(HintType::freezeTime), 90);
  EXPECT_EQ(again->HintCost(HintType::removeTwoWrong), 40);
  EXPECT_EQ(again->questions[2].ToJson(), begun()->questions[2].ToJson());
  EXPECT_EQ(again->questions[2].answerPercentage, (std::vector{60, 10, 20, 10}));
  // This opens the third and last question. Leaving now forfeits it, so the round has nothing left
  // to play and waits to be sent.
  again->AdvanceQuestion();
  EXPECT_EQ(open(round(kMe, unplayed)).rounds[0]->GetOurStatus(), SYNC_REQUIRED)
      << "nothing is left but the last question";
  EXPECT_TRUE(ClanGame::HasUnsentRounds(31));
}

TEST_F(ClanRound, ForgetsItsCopyOnceItNoLongerCounts) {
  struct {
    const char* why;
    Json round;
    const char* state;
    ClanRoundStatus status;
  } cases[] = {
      {"the server has it, and only the reply got lost", round(kMe, answers({1, 1, 1})), "PLAYING", PLAYED},
      {"the game is over", round(kMe, unplayed), "FINISHED", FINISHED_PLAYED}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.why);
    // The copy is made anew for each case, since opening the game in the case before deleted it.
    begun()->AdvanceQuestion();
    ASSERT_TRUE(Files::exists(kept()));
    EXPECT_EQ(open(c.round, c.state).rounds[0]->GetOurStatus(), c.status);
    EXPECT_FALSE(Files::exists(kept()));
    EXPECT_FALSE(ClanGame::HasUnsentRounds(31));
  }
}

TEST_F(ClanRound, IsOnlyForWhoeverPlaysItAndOnlyWhenItCanBeRead) {
  begun()->AdvanceQuestion();
  me().id = kOther;  // of the other clan, on the same phone
  // The local player is now kOther, and the step that kMe saved must not show up in that player's
  // round.
  EXPECT_EQ(open(round(kOther, unplayed)).rounds[0]->currentQuestionNumber, 0);
  const auto theirs = begun(kOther);
  theirs->AdvanceQuestion();
  theirs->AdvanceQuestion();
  // For kOther this round is somebody else's, hence PLAYING and not HALF_DONE, although kMe's copy
  // is on the device.
  EXPECT_EQ(open(round(kMe, unplayed)).rounds[0]->GetOurStatus(), PLAYING);
  me().id = kMe;
  // Still 1 and not 2: the two steps of kOther went into a separate copy.
  EXPECT_EQ(open(round(kMe, unplayed)).rounds[0]->currentQuestionNumber, 1);

  const auto bytes = Files::read(kept()).value();
  // Half a file can't be restored, so the round falls back to what the server sent, which marks it
  // as begun but brings no questions.
  Files::write(kept(), bytes.substr(0, bytes.size() / 2));  // as a failing disk leaves it
  const auto fresh = open(round(kMe, unplayed)).rounds[0];
  EXPECT_EQ(fresh->GetOurStatus(), HALF_DONE) << "the server deals its questions anew";
  EXPECT_FALSE(fresh->HasSavedCopy());
  EXPECT_TRUE(fresh->questions.empty());
}

TEST_F(ClanRound, TellsHowFarBothSidesAre) {
  const Json marker = answers({0}, false), played = answers({1, -1, 0});
  struct {
    int64_t player;
    Json results;
    // Both sides get the same player and results. Only our side can be HALF_DONE, which means
    // begun by the local player; on the opponent's side the same data reads PLAYING. Once the game
    // is over, it matters just whether a player ever came, not whether the round was finished.
    ClanRoundStatus ours, theirs, finished;
  } cases[] = {{0, {}, NOT_STARTED, NOT_STARTED, FINISHED_NOT_STARTED},
               {kOther, marker, PLAYING, PLAYING, FINISHED_PLAYED},
               {kOther, {}, PLAYING, PLAYING, FINISHED_PLAYED},
               {kOther, played, PLAYED, PLAYED, FINISHED_PLAYED},
               {kMe, marker, HALF_DONE, PLAYING, FINISHED_PLAYED},
               {kMe, played, PLAYED, PLAYED, FINISHED_PLAYED}};
  for (const auto& c : cases) {
    SCOPED_TRACE(std::to_string(c.player) + " " + c.results.dump());
    const auto json = round(c.player, c.results, c.player, c.results);
    const ClanRoundModel running(json, false), over(json, true);
    EXPECT_EQ(running.GetOurStatus(), c.ours);
    EXPECT_EQ(running.GetOpponentStatus(), c.theirs);
    EXPECT_EQ(over.GetOurStatus(), c.finished);
    EXPECT_EQ(over.GetOpponentStatus(), c.finished);
  }
}

TEST_F(ClanRound, HearsOfOthersWithoutForgettingWhatItKnows) {
  const auto other = Json::object({{"id", kOther}, {"name", "سامي"}});
  ClanRoundModel free(round(0, {}), false);
  free.TakeOurPlayer(other);
  free.TakeOpponentPlayer(other);
  EXPECT_EQ(free.GetOurStatus(), PLAYING);
  EXPECT_EQ(free.GetOpponentStatus(), PLAYING);
  free.TakePlayedRound(round(kOther, answers({1, 1, -1}), kOther, answers({1, -1, -1})));
  // A message that somebody has begun may arrive after the results, and must not turn PLAYED back
  // into PLAYING.
  free.TakeOurPlayer(other);  // held back, and late
  free.TakeOpponentPlayer(other);
  EXPECT_EQ(free.GetOurStatus(), PLAYED);
  EXPECT_EQ(free.GetOpponentStatus(), PLAYED);

  const auto own = begun();
  own->AdvanceQuestion();
  own->RecordAnswer(0);
  own->TakeOurPlayer(other);
  // This snapshot has no player on our side. The local player's questions and answers must outlast
  // it, while the opponent's results are taken from it.
  own->TakePlayedRound(round(0, {}, kOther, answers({1, 1, 1})));  // from before the player began
  EXPECT_TRUE(own->IsOurPlayerLocal());
  EXPECT_EQ(own->questions.size(), 3U);
  EXPECT_EQ(own->CountMyCorrectAnswers(), 1);
  EXPECT_EQ(own->GetOpponentStatus(), PLAYED);
}

TEST_F(ClanRound, CountsForAClanWhenItIsPlayed) {
  std::vector<Json> rounds = {round(kOther, answers({1, 1, 0}), kOther, answers({1, -1, -1})),
                              round(kOther, unplayed, kOther, answers({1, 1, 1})),
                              round(kOther, answers({1, -1, 0}))};
  // Ids from 2^33 up don't fit into 32 bits; cut down to that size they would all be 0 and the
  // lookup below couldn't tell them apart.
  for (size_t i = 0; i < rounds.size(); ++i) rounds[i].set("id", static_cast<int64_t>(1) << (33 + i));
  ClanGame running(gameWith(rounds), AbstractClanModel());
  // Ours is 2 + 0 + 1. The opponent has 1 from the first round; its 3 from the second don't count
  // while our side hasn't finished that round.
  running.RecalculateMyScore();
  running.RecalculateOpponentScore();
  EXPECT_EQ(running.myClanScore, 3);
  EXPECT_EQ(running.opponentClanScore, 1) << "what else they have stays hidden";
  EXPECT_EQ(running.GetRoundById(int64_t{1} << 34), running.rounds[1]);
  EXPECT_EQ(running.GetRoundById(1), nullptr);

  ClanGame over(gameWith(rounds, "EXPIRED"), AbstractClanModel());
  // In a game that is over, recalculating leaves the server's scores alone, and the result follows
  // from 57 against 49.
  over.RecalculateMyScore();
  over.RecalculateOpponentScore();
  EXPECT_EQ(over.myClanScore, 57);
  EXPECT_EQ(over.opponentClanScore, 49);
  EXPECT_EQ(over.result, ClanGameResult::Win);
}
