/*
 * Follows a player's own question from writing to being asked in a match. A faulty draft is sent
 * and declined, then mended, accepted and paid for, and at last met in a round. The steps build on
 * each other: the coins are counted before the second review, and a second client of the same
 * player uses up games until the question turns up. Each draft of the list brings its own
 * language.
 */
#include "app/match_player.h"
#include "engine/preferences.h"
#include "features/events/marketing_cell_view.h"
#include "model/games/current_game_holder.h"
#include "support/question_writer.h"

using namespace velmora;

namespace {

struct OwnQuestions : QuestionWriter, testing::WithParamInterface<Draft> {
  OwnQuestions() : QuestionWriter(GetParam().language) {}

  void look(const std::string& name) { picture(std::string("factory/") + GetParam().language + "_" + name); }
  // On another device, where the player meets one question after the other, until the next round of a game
  // has the own one.
  void playUntilItIsAsked(int category) {
    // Taking over the access token makes this client the same player, so the games it starts are
    // also found in the game under test.
    PlayerClient tablet(server.settings(), GetParam().language);
    tablet.accessToken = Network::accessToken();
    for (int games = 0; games < 60; ++games) {
      const std::string game = tablet.data("/game/random")["game"]["id"].toText();
      const Json round =
          tablet.data("/game/setcategory", {{"game_id", game},
                                            {"category_id", std::to_string(category)},
                                            {"hint_used", tablet.encipher("0", game)}})["round"];
      // Returns with this round neither answered nor given up, because the test goes on to play it
      // from the main screen.
      for (const auto& question : round["questions"].items())
        if (question["created_by"].toText("") == me().username) return;
      // A round without the own question is answered and its game given up before the next one is
      // asked for. After 60 games in vain the test fails instead of running on.
      tablet.data("/question/submit", tablet.answersFor(round, 3));
      tablet.data("/game/giveup", {{"game_id", game}});
    }
    FAIL() << "never asked";
  }
};

}  // namespace

TEST_P(OwnQuestions, AreReviewedMendedAndOneDayAsked) {
  const Draft& draft = GetParam();
  enterFactory();
  look("rules");
  press("Agree");
  press("Confirm Rules");
  look("menu");
  press("Write Question");
  look("categories");
  press("Category");
  look("form");
  // The slip goes out first and is declined. The form must later offer it again for editing, where
  // the good wording replaces it.
  write(draft.slip, draft.answers);
  press("Send Question");
  look("sent");
  press("OK");
  EXPECT_EQ(in("Question Text"), "");
  leave();
  leave();

  press("My Questions");
  look("waiting");
  letOthersReview();
  leave();
  press("My Questions");
  press("Declined");
  look("declined");
  press("Edit Question");
  EXPECT_EQ(in("Question Text"), draft.slip);
  EXPECT_EQ(in("Wrong Answer 3"), draft.answers[3]);
  player.type("Question Text", draft.question);
  look("mended");
  press("Send Question");
  leave();  // closes the popup by the back key, and the form with it
  EXPECT_TRUE(player.sees("No_Questions")) << "nothing is declined any more";

  const int before = coins();
  letOthersReview();
  player.waitFor([&] { return coins() == before + 10; }, "the coins");  // wherever the player is
  leave();
  press("My Questions");
  press("Accepted");
  EXPECT_EQ(coins(), before + 10);
  look("accepted");
  press("Own Question");
  look("preview");
  press("OK");

  // The category chosen in the form is still in the preferences, and the tablet must ask for the
  // same one to meet the question.
  const auto category = static_cast<int>(Preferences::getInt("SelectedCategory"));
  playUntilItIsAsked(category);
  restart();
  EXPECT_TRUE(Stage::get().find<MarketingCellView>()) << "the inbox tells of the coins";
  look("rewarded");
  player.back();
  player.settle();
  press("My Turn");
  MatchPlayer match(player);
  match.openRound();
  match.turnCard();
  // Answers card after card until the turned one is the player's own. This ends only because the
  // tablet has left a round that holds it.
  while (CurrentGameHolder::Game->CurrentRound()->CurrentQuestion()->question != draft.question) {
    match.answer(true);
    match.goOn();
    player.settle();
  }
  EXPECT_TRUE(player.sees(me().username));
  look("asked");
}

INSTANTIATE_TEST_SUITE_P(Languages, OwnQuestions, testing::ValuesIn(kDrafts),
                         [](const auto& draft) { return std::string(draft.param.language); });
