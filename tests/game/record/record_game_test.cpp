/*
 * Plays the screens of a record game without a server: a question with its hints and result, the
 * offer to survive, and the final page. The fixture keeps one shared game state, reply() parses a
 * made-up answer into it, and the screens are then told to show it. A new state therefore has to
 * be parsed before SetResult() is called.
 */
#include "features/record/record_game_over.h"
#include "features/record/record_gameplay.h"
#include "features/record/record_survive_popup.h"
#include "model/local_player.h"
#include "support/template_pictures.h"

using namespace velmora;

namespace {

// A record game far up, with the longest texts.
struct RecordGames : TemplatePictures {
  std::shared_ptr<RecordGameplayDeserialization> game = std::make_shared<RecordGameplayDeserialization>();
  LocalPlayer& me = LocalPlayer::GetInstance();

  RecordGames() {
    SceneNavigator::navigationStack = {{.sceneName = SceneNavigator::MainSceneName}};
    me.username = "Wwwwwwwwwwwwwwww";
    // The replies here name no coin_amount, so this stays the balance against which the hints are
    // priced.
    me.coin->amount = 84;
    reply(104);
    // Makes the question of the first reply the current one. Later replies in the tests aren't
    // followed by this call, so they bring the result of that same question.
    game->AdvanceQuestion();
  }
  ~RecordGames() override { LocalPlayer::ResetInstance(); }

  // The best record is 104 in each reply, so a score of 104 equals it and 105 is the first to pass
  // it.
  void reply(int score, int zoneEnd = 110) {
    Json data = Json::parse(R"({
      "zone": {"has_zone_changed": true, "zone_number": 12, "end_zone_question": 110, "end_zone_reward": 40, "answer_time": 12,
               "hint_config": [{"type": "SKIP", "price": 80, "currency": "COIN"}, {"type": "DELETE_WRONG", "price": 60, "currency": "COIN"},
                               {"type": "ANSWER_AGAIN", "price": 70, "currency": "COIN"}, {"type": "ANSWER_PERCENTAGE", "price": 85, "currency": "COIN"}]},
      "record": {"best_record": 104, "daily_record": 4, "weekly_record": 7},
      "game": {"game_awards": {"added_coins": 345}}, "prev_question_correct_answer": 2})")
                    .value();
    data.at("zone").set("end_zone_question", zoneEnd);
    const Json choices = Json::array({text("recordHowCup_two"), "1", text("Record_Categories"), "1969"});
    data.set("question",
             Json::object({{"id_enc", 9},
                           {"question", text("recordHowHeart_two") + " " + text("recordHowMissle_two")},
                           {"choices", choices},
                           {"created_by", me.username},
                           {"category_id", 161}}));
    data.set("user", Json::object({{"current_rocket", 2}, {"current_score", score}}));
    game->Parse(Json::object({{"data", data}}));
  }
};

}  // namespace

TEST_P(RecordGames, AQuestionAndItsResult) {
  auto& screen = instantiate("record_gameplay", page).need<RecordGameplay>();
  std::vector<int> given;
  screen.Setup(game, [&](int choice) { given.push_back(choice); }, {});
  screen.ShowZone({&screen, &RecordGameplay::ShowQuestion});
  player.step(0.3);
  player.tap("Enter Zone");
  player.see("Choice 1");
  player.step(0.5);
  picture("record-question");
  // With 84 coins the hints at 80, 60 and 70 can be bought. Only the one at 85 is out of reach,
  // and its button must be off.
  for (auto& hint : screen.choicePanel->hints)
    EXPECT_EQ(hint->button->interactable(), hint->type != HintType::popularAnswers) << "it can't be paid";

  player.tap("Choice 2");
  player.tap("Choice 3");
  EXPECT_EQ(given, std::vector{2}) << "one answer for each question";
  // The callback above merely notes the choice, so the answer is entered by hand. It matches the
  // correct answer of 2 in the next reply.
  game->currentQuestion->answeredChoice = 2;
  reply(105);
  screen.SetResult({});
  picture("record-phrase");
  EXPECT_TRUE(player.sees("My_Best_Record_Phrase"));

  // The score reaches 110, the end of the zone being played, while the reply already brings a zone
  // that ends at 120. The bar has to be full and not show 110 on the way to 120.
  reply(110, 120);
  screen.SetResult({});
  EXPECT_EQ(screen.zoneProgress->fill(), 1) << "the zone is complete";
}

TEST_P(RecordGames, AnOfferAndTheEnd) {
  std::vector<bool> decisions;
  RecordSurvivePopup::Open(600, 5000, [&](bool survive) { decisions.push_back(survive); });
  picture("record-survive");
  player.step(0.6);
  player.tap("Survive");
  // Time runs on after the tap, since a second decision made later would lengthen the list and
  // fail the comparison.
  player.step(6);
  EXPECT_EQ(decisions, std::vector{true}) << "the first decision counts";

  game->categoryId = 161;
  instantiate("record_game_over", page).need<RecordGameOver>().Setup(*game, true, {});
  player.step(2);
  picture("record-result");
}

IN_EVERY_LANGUAGE(RecordGames);
