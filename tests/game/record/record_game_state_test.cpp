/*
 * Feeds server replies to the state of a record game and checks what it keeps, replaces or
 * rejects, then how final scores and phrases follow from the records. reply() builds a full valid
 * answer in which a test swaps single parts. Parse() takes it in and AdvanceQuestion() makes the
 * question it brought the current one, so the order of these two calls decides which question a
 * correct answer belongs to.
 */
#include "features/record/record_game_state.h"

#include "features/record/record_phrases.h"
#include "features/record/record_service.h"
#include "support/model_fixture.h"

using namespace velmora;

namespace {

struct RecordState : ModelTest {
  RecordGameplayDeserialization game;

  // A reply to an answer, with some of its parts changed.
  static Json reply(std::initializer_list<std::pair<const char*, const char*>> changes = {}) {
    Json data = parsed(R"({
      "zone": {"has_zone_changed": true, "zone_number": 1, "end_zone_question": 5, "answer_time": 12,
               "hint_config": [{"type": "SKIP", "price": 40, "currency": "COIN"},
                               {"type": "SOMETHING_NEW", "price": 1, "currency": "COIN"}]},
      "question": {"id_enc": 9, "question": "?", "choices": ["a", "b", "c", "d"], "category_id": 161},
      "user": {"current_rocket": 3, "current_score": 2, "coin_amount": 940, "heart_amount": 4},
      "record": {"best_record": 10, "daily_record": 4, "weekly_record": 7},
      "game": {"game_awards": {"added_coins": 20}},
      "prev_question_correct_answer": 3})");
    // A change replaces the whole part of that name, or adds one such as answer_again. Nothing is
    // merged: a "user" of only can_survive and survive_cost has no coin_amount any more.
    for (const auto& [key, value] : changes) data.set(key, parsed(value));
    return Json::object({{"data", data}});
  }
};

}  // namespace

TEST_F(RecordState, FollowsTheServersReplies) {
  game.Parse(reply());
  // The price of 40 comes from the entry "SKIP", which is read as freezeTime. The entry of an
  // unknown type beside it must not make Parse() fail, and a type that wasn't offered gives a null
  // pointer.
  EXPECT_EQ(game.GetHint(HintType::freezeTime)->price, 40);
  EXPECT_EQ(game.GetHint(HintType::answerTwice), nullptr);
  EXPECT_EQ(me().coin->amount, 940);
  EXPECT_EQ(me().hearts.amount, 4);
  game.AdvanceQuestion();
  // The first reply holds a correct answer of 3 too, but it was parsed before this question became
  // the current one, so it mustn't be taken for this question's answer.
  EXPECT_EQ(game.currentQuestion->correctAnswer, 0);

  // Parts of one reply are treated differently: with has_zone_changed false the zone number 7 is
  // ignored, yet the empty hint_config still replaces the hints, and the records of 99 don't touch
  // those of the first reply.
  game.Parse(reply({{"zone", R"({"has_zone_changed": false, "zone_number": 7, "hint_config": []})"},
                    {"record", R"({"best_record": 99, "daily_record": 99, "weekly_record": 99})"},
                    {"question", "null"},
                    {"user", R"({"can_survive": true, "survive_cost": 50})"}}));
  EXPECT_EQ(game.currentZone.zoneNumber, 1) << "the zone stays until the server says otherwise";
  EXPECT_TRUE(game.hints.empty());
  EXPECT_EQ(game.scores->bestRecord, 10) << "phrases compare with what was before the game";
  EXPECT_EQ(game.currentQuestion->correctAnswer, 3);
  EXPECT_TRUE(game.gameOver);
  EXPECT_EQ(game.userData.surviveCost, 50);
}

TEST_F(RecordState, AWrongAnswerThatMayBeMadeGoodTellsNothingAboutTheRightOne) {
  game.Parse(reply());
  game.AdvanceQuestion();
  // The reply still carries 3 as the correct answer. With answer_again set it must be held back,
  // since the player is about to choose once more in the same question.
  game.Parse(reply({{"answer_again", "true"}, {"game", "null"}}));
  EXPECT_TRUE(game.answerAgain);
  EXPECT_FALSE(game.gameOver);
  EXPECT_EQ(game.currentQuestion->correctAnswer, 0);
}

TEST_F(RecordState, AReplyThatIsNoneOfAGameChangesNothing) {
  game.Parse(reply());
  for (const auto& [key, value] : {std::pair("zone", "null"),
                                   {"zone", R"({"hint_config": []})"},
                                   {"question", R"({"id_enc": 5})"},
                                   {"user", R"({"coin_amount": 1})"}}) {
    auto bad = reply({{key, value}});
    // The user part is valid by itself, so the question is spoilt as well to make Parse() throw.
    // The balance staying at 940 instead of 1 shows that the player isn't changed before the whole
    // reply has been read.
    if (std::string(key) == "user") bad.at("data").set("question", parsed(R"({"choices": 5})"));
    EXPECT_THROW(game.Parse(bad), JsonError) << value;
    EXPECT_EQ(game.currentZone.zoneNumber, 1);
    EXPECT_EQ(me().coin->amount, 940);
  }
}

TEST_F(RecordState, OnlyAGameOfAllCategoriesCountsForThePlayersRecords) {
  me().allTimeRecord = 10;
  me().dailyRecord = 1;
  game.userData.score = 6;
  game.categoryId = 161;
  // With a single category the score of 6 leaves the last score at 0. The same call with
  // kGeneralRecord stores 6 as the last score and raises the daily record from 1 to 6, while the
  // all-time record of 10 is higher and stays.
  game.ApplyFinalScore();
  EXPECT_EQ(me().lastScoreRecord, 0);
  game.categoryId = kGeneralRecord;
  game.ApplyFinalScore();
  EXPECT_EQ(me().lastScoreRecord, 6);
  EXPECT_EQ(me().dailyRecord, 6);
  EXPECT_EQ(me().allTimeRecord, 10);
}

TEST_F(RecordState, PhrasesCelebrateTheGreatestRecordThatIsPassedAndNowAndThenAnAnswer) {
  const auto phrase = [](int score, const char* records) {
    // A new RecordPhrases for each call, so that a phrase given for one score can't influence the
    // next.
    return RecordPhrases().GetPhrase(score, RecordStats(parsed(records)));
  };
  using Localization::GetText;
  const char* const different = R"({"best_record": 10, "weekly_record": 7, "daily_record": 4})";
  EXPECT_EQ(phrase(5, different), GetText("My_Daily_Record_Phrase"));
  EXPECT_EQ(phrase(8, different), GetText("My_Weekly_Record_Phrase"));
  EXPECT_EQ(phrase(11, different), GetText("My_Best_Record_Phrase"));
  // A score of 10 passes the daily, weekly and best records at once, and the best one gives the
  // phrase. On the next line a score of 1 passes three records of 0 and gets none.
  EXPECT_EQ(phrase(10, R"({"best_record": 9, "weekly_record": 9, "daily_record": 0})"),
            GetText("My_Best_Record_Phrase"));
  EXPECT_EQ(phrase(1, R"({"best_record": 0, "weekly_record": 0, "daily_record": 0})"), "");

  // One object now lives through the whole game, because the pauses between its phrases are
  // counted from score to score.
  RecordPhrases game;
  std::vector<int> praised;
  for (int score = 1; score <= 40; ++score)
    if (!game.GetPhrase(score, {}).empty()) praised.push_back(score);
  // Stops the test before the indexes below could leave the vector. Even with the longest pause of
  // 8 there are enough: 2, 5, 13, 21, 29 and 37.
  ASSERT_GE(praised.size(), 5u);
  EXPECT_EQ(praised[0], 2);
  EXPECT_EQ(praised[1], 5);
  for (size_t i = 2; i < praised.size(); ++i) {
    const int pause = praised[i] - praised[i - 1];
    // After 5 the pause is the same for the rest of the game. If the third praise comes at 11, the
    // pause is 6 and the next ones are 17 and 23.
    EXPECT_EQ(pause, praised[2] - 5);
    EXPECT_TRUE(pause >= 5 && pause <= 8) << pause;
  }
}
