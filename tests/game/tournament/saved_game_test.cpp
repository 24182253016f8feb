/*
 * Checks that a tournament game survives the end of the program. A QuestionSet is written to the
 * file of tournament 8123, a new session is made from a server's reply and loads that file, and
 * the tests look at whether the game can go on, has to be sent or no longer counts. Time is moved
 * by Clock::advance, so no test really waits.
 */
#include "features/tournament/tournament_game_session.h"
#include "support/model_fixture.h"

using namespace velmora;
using namespace velmora::tournament;

namespace {

// The extra text lands inside the tournament object, right after the list of players, so it has to
// begin with a comma, as in , "my_turn_played": true.
Json reply(const char* status, const char* more = "") {
  return Json::parse(std::string(R"({"data": {"tournament": {"id": 8123, "time": 120, "status": ")") +
                     status + R"(", "players": [{"player": {"id": 7}}])" + more + "}}}")
      .value();
}

// The model alone: a game is saved, and another run of the program finds it.
struct SavedGame : ModelTest {
  SavedGame() {
    // The prices are shared by the program and rise as hints are used, so each test starts from
    // the default ones.
    AppConstants::hintPriceTable.clear();
    AppConstants::SetDefaultHintPrices();
    me().id = 7;
  }

  // Twelve questions, with the third one current and 95 of the reply's 120 seconds left. Index 12
  // is one past the last question and stands for a game played to its end. The right answer, 2,
  // counts from 1.
  static QuestionSet game(int index = 2, int timeLeft = 95) {
    QuestionSet game;
    for (int i = 0; i < 12; ++i) {
      Question question;
      question.question = "ما عاصمة المغرب؟";
      question.choices = {"فاس", "الرباط", "\"طنجة\"", "أغادير"};
      question.answer = 2;
      question.answer_percentage = {10, 60, 20, 10};
      question.id_enc = std::to_string(900 + i);
      game.questions.push_back(question);
    }
    game.currQuestionIndex = index;
    game.timeLeft = timeLeft;
    return game;
  }
  static void save(const QuestionSet& game) { TournamentGameFile(8123).Save(game); }
  // Works like a new run of the program: it knows the reply and what is on the disk, so save() has
  // to come first.
  static std::shared_ptr<TournamentGameSession> open(const Json& reply) {
    auto session = std::make_shared<TournamentGameSession>(reply);
    session->LoadSavedGame();
    return session;
  }
  // Starts from the given game without reading a file, unlike open().
  static auto model(const QuestionSet& game) {
    return std::make_shared<TournamentGameModel>(std::make_shared<TournamentGameFile>(8123), game,
                                                 Tournament(reply("PLAYING")["data"]["tournament"]));
  }
};

}  // namespace

TEST_F(SavedGame, KeepsEverythingThatThePlayerHasDone) {
  auto saved = game();
  saved.correctAnswersCount = 1;
  saved.usedCoins = 40;
  // Fields that a game normally leaves alone get values of their own, so one that is lost on the
  // way shows up when the two JSON texts are compared.
  Question& played = saved.questions[1];
  played.userAnswerIndex = 3;
  played.status = TournamentQuestionStatus::WRONG;
  played.time = 9;
  played.hint = HintType::answerTwice;
  played.reasonId = 4;
  played.rate = -1;
  save(saved);
  EXPECT_TRUE(Files::exists(Files::dataFolder() + "/TournamentGames/8123.bin"));
  EXPECT_EQ(TournamentGameFile(8123).Load()->ToJson(), saved.ToJson());
  EXPECT_EQ(saved.ToJson()["time_left"].toDouble(), 95.0);
}

TEST_F(SavedGame, IsContinuedOrSentAsLongAsItCounts) {
  enum Then { Nothing, Continue, Sync };
  // A game still counts while the tournament is being played and the server has neither the
  // player's turn nor his giving up. If questions and time are left it can be continued; if either
  // has run out it only has to be sent.
  struct {
    const char* why;
    QuestionSet saved;
    Json reply;
    Then then;
  } cases[] = {{"in the middle", game(), reply("PLAYING"), Continue},
               {"the last question was left open", game(12), reply("PLAYING"), Sync},
               {"no time left", game(5, 0), reply("PLAYING"), Sync},
               {"the server has it", game(12), reply("PLAYING", R"(, "my_turn_played": true)"), Nothing},
               {"given up", game(), reply("PLAYING", R"(, "my_gave_up": true)"), Nothing},
               {"the tournament is over", game(), reply("FINISHED"), Nothing},
               {"no questions", QuestionSet(), reply("PLAYING"), Nothing}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.why);
    // The cases share one file, and each overwrites the game of the case before.
    save(c.saved);
    const auto session = open(c.reply);
    EXPECT_EQ(session->CanContinue(), c.then == Continue);
    EXPECT_EQ(session->NeedsSync, c.then == Sync);
  }
  save(game(12));
  const auto late = open(reply("PLAYING"));
  // Until this reply the finished game was waiting to be sent; the end of the tournament cancels
  // that.
  late->TakeReply(reply("FINISHED"));
  EXPECT_FALSE(late->NeedsSync) << "nothing can be sent any more";

  save(game());
  // Changed after saving, so the file belongs to player 7 while player 8 opens it.
  me().id = 8;
  EXPECT_FALSE(open(reply("PLAYING"))->CanContinue()) << "somebody else's";
}

TEST_F(SavedGame, GoesOnWithTheTimeAndThePricesThatItHad) {
  auto first = model(game());
  first->SetQuestionShowTime();
  first->UseHint(HintType::removeTwoWrong);
  Clock::advance(10);
  // Choices count from 0 here, so 1 is the second choice and matches the answer 2.
  first->ChooseAnswer(1);
  first->IncreaseCurrQuestionIndex();
  first->SaveDataToFile(first->CurrQuestionIndex(), false, true);
  Clock::advance(1000);
  // A thousand seconds later, but with the last argument false, so they are not taken off.
  first->SaveDataToFile(first->CurrQuestionIndex(), false, false);
  first = nullptr;  // the program ends

  const auto again = open(reply("PLAYING"))->gameModel;
  // 95 seconds less the 10 spent on the question are 85, and 120 less 85 gives the 35 used for
  // answers. The hint cost 40, and its next use costs double, 80, while the other hint keeps its
  // price.
  EXPECT_EQ(again->TimeLeft(), 85) << "no time passes between two questions";
  EXPECT_EQ(again->TotalAnswerTime(), 35);
  EXPECT_EQ(again->CorrectAnswersCount(), 1);
  EXPECT_EQ(again->UsedCoins(), 40);
  EXPECT_EQ(again->HintCost(HintType::removeTwoWrong), 80);
  EXPECT_EQ(again->HintCost(HintType::answerTwice), 40);
  again->SetQuestionShowTime();
  Clock::advance(1000);
  again->SaveDataToFile(4, false, true);
  // Far more time has passed than the 85 seconds left, and the rest stops at 0 instead of going
  // below it.
  EXPECT_EQ(again->TimeLeft(), 0);
}

TEST_F(SavedGame, IsReviewedWithTheChoicesThatWereMade) {
  auto played = model(game(0));
  const int choices[] = {1, 3, -1};
  for (const int choice : choices) {
    played->SetQuestionShowTime();
    played->ChooseAnswer(choice);
    played->IncreaseCurrQuestionIndex();
  }
  std::vector<int> shown;
  for (const auto& question : played->QuestionsForReview()) shown.push_back(question.userAnswerIndex);
  // Keeps the three questions that were played and the first one that was not reached. The choices
  // 1, 3 and -1 become 2, 4 and 0, so a skipped question looks like one never shown.
  shown.resize(4);
  EXPECT_EQ(shown, (std::vector{2, 4, 0, 0})) << "from 1, and nothing for what was never answered";
}
