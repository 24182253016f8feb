/*
 * Plays the player's own game in a tournament and interrupts it by crashes, lost requests, links,
 * another account and a damaged file. The game is saved on the device as it goes and sent to the
 * server at its end, so most tests stop somewhere, start again and compare what is left: the
 * current question, the clock, the score and the coins. TournamentQuestions takes pictures of the
 * same course in each language.
 */
#include "content/asset_update_manager.h"
#include "features/tournament/tournament_gameplay.h"
#include "support/tournament_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/sound_manager.h"

using namespace velmora;

namespace {

// The player's own game in a tournament, in which anything may come in between.
struct TournamentGame : TournamentPlayer {
  using TournamentPlayer::TournamentPlayer;
  static constexpr auto kSubmit = "/tournament/submit";

  TournamentGameModel& game() const { return play.game(); }
  float timeLeft() const { return Stage::get().find<QuestionTimer>()->secondsLeft(); }
  int ownScore() const { return page().gameSession->GetPlayerData(me().id)->score; }

  // The program ends, and the player comes back to the tournament.
  void kill() {
    restart();
    press("Tournament Game");
    listen();
  }
  // The same without a chance to say so: only what has been written by then is there.
  void crash() {
    const std::string file = savedGame();
    page().gameSession->LoadSavedGame();  // waits until it is written
    // Closing the game may write more than a crash would leave. The bytes are therefore read
    // before close and put back after it, and the new start finds only them.
    const auto bytes = Files::read(file).value();
    close();
    Files::write(file, bytes);
    kill();
  }
  std::string savedGame() const {
    return Files::dataFolder() + "/TournamentGames/" + std::to_string(tournament()) + ".bin";
  }
  // Ends with the next question open, so it can't be used for the last of the twelve, after which
  // no question follows.
  void answer(bool correctly) {
    play.choose(correctly);
    play.goOn();
    play.seeQuestion();
  }
};

struct TournamentQuestions : TournamentGame, testing::WithParamInterface<const char*> {
  TournamentQuestions() : TournamentGame(GetParam()) {}
  void look(const std::string& name) { picture(std::string("tournament/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_F(TournamentGame, GoesOnAfterTheProgramHasEndedAtAnyStep) {
  joinFull();
  play.start();
  crash();  // with the first question open: it is lost
  play.start("Continue");
  // The index counts from 0, so 1 is the second question, which the screen calls 2/12.
  EXPECT_EQ(game().CurrQuestionIndex(), 1);
  EXPECT_TRUE(player.sees("2/12"));
  play.choose(true);
  crash();  // while the answer is judged
  play.start("Continue");
  // The answer was saved as soon as it was chosen, before its judgement was shown: the game is one
  // question further and has one right.
  EXPECT_EQ(game().CurrQuestionIndex(), 2);
  EXPECT_EQ(game().CorrectAnswersCount(), 1);
  play.help("Remove Two Hint");
  play.choose(true);
  player.see("Like");
  player.step(0.5);
  player.tap("Like");
  crash();
  // The rating, too, must have been in the file by the time of the crash.
  EXPECT_EQ(game().GetQuestion(2).rate, 1);
  play.start("Continue");
  // Answers the questions with index 3 to 10 and leaves the last one, 11, open, which is then lost
  // like the first. The score is 1 + 1 + 8 = 10.
  for (int i = 3; i < 11; ++i) answer(true);
  kill();  // with the last question open
  EXPECT_FALSE(player.sees("Continue"));
  const int before = coins();
  server.loseReply(kSubmit);
  player.tap("Synchronize");
  player.settle();
  kill();  // before the reply has come
  EXPECT_TRUE(player.sees("Waiting for Results"));
  EXPECT_EQ(ownScore(), 10);
  // The server has booked the game although its reply got lost, and the one hint is charged once.
  EXPECT_EQ(coins(), before - AppConstants::hintPriceTable[HintType::removeTwoWrong]);
}

TEST_F(TournamentGame, IsSentOnceWhenThereIsAConnectionAgain) {
  joinFull();
  play.start();
  play.help("Popular Answers Hint");
  // The hint is used but not yet charged, since coins are taken only when the game is sent.
  const int before = coins();
  server.loseRequest(kSubmit);
  play.playOn(7);
  kill();
  EXPECT_EQ(ownScore(), 7);
  press("Synchronize");
  EXPECT_TRUE(player.sees("Waiting for Results"));
  EXPECT_FALSE(player.sees("Synchronize"));
  const int after = coins();
  EXPECT_EQ(after, before - AppConstants::hintPriceTable[HintType::popularAnswers]);
  // Another start must neither send the game again nor take more coins.
  kill();
  EXPECT_TRUE(player.sees("Waiting for Results"));
  EXPECT_EQ(ownScore(), 7);
  EXPECT_EQ(coins(), after);
}

TEST_F(TournamentGame, HasOneClockThatRunsWhileAQuestionIsOpen) {
  joinFull();
  play.start();
  const auto whole = static_cast<float>(game().TotalTimerTime());
  EXPECT_NEAR(timeLeft(), whole, 1.5);
  leaveFor(20);
  EXPECT_NEAR(timeLeft(), whole - 20, 2);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(10);
  player.back();
  player.step(1);
  // The 20 seconds outside the game and the 10 on the other page add up to 30; the tolerance
  // covers the steps between.
  EXPECT_NEAR(timeLeft(), whole - 30, 4) << "a link leads elsewhere, and the time goes on";
  play.choose(true);
  player.see("Time Over");
  leaveFor(1000);  // between two questions it stands
  player.tap("Continue");
  play.seeQuestion();
  EXPECT_NEAR(timeLeft(), whole - 30, 5);
  const float left = timeLeft();
  // The open question is lost with the restart, but the time spent on it isn't given back.
  kill();
  play.start("Continue");
  EXPECT_NEAR(timeLeft(), left, 3);
  player.step(20);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!shop");
  player.settle();
  player.back();  // to the main screen
  player.settle();
  press("Tournament Game");
  play.start("Continue");
  EXPECT_NEAR(timeLeft(), left - 20, 4);

  // This is longer than what is left, so the time runs out while the player is away. The answer
  // time must stop at the whole, and the only answer given still counts.
  leaveFor(whole);
  player.see("Waiting for Results");
  EXPECT_EQ(ownScore(), 1);
  EXPECT_EQ(page().gameSession->GetPlayerData(me().id)->total_answer_time, static_cast<int>(whole));
}

TEST_F(TournamentGame, EndsWithItsTime) {
  joinFull();
  play.start();
  answer(true);
  player.step(timeLeft() - 1);
  EXPECT_TRUE(player.sees("Choice 1"));
  // Set while a second is left, because the game is sent by itself when the time is up. As that
  // request is lost, the page has to offer Synchronize.
  server.loseRequest(kSubmit);
  player.see("Synchronize");
  player.settle();
  kill();
  press("Synchronize");
  EXPECT_TRUE(player.sees("Waiting for Results"));
  EXPECT_EQ(ownScore(), 1);
}

TEST_F(TournamentGame, ItsHintsGetDearerAndAreNeverMoreThanThePlayerCanPay) {
  const int price = AppConstants::hintPriceTable[HintType::answerTwice];
  // Enough for exactly two uses: the first costs one price and the second two.
  server.setPlayer(me().id, "coins", 3 * price);
  restart();
  getOnline();
  joinFull();
  play.start();
  play.help("Answer Twice Hint");
  play.choose(false);
  player.step(0.7);
  EXPECT_TRUE(player.sees("Choice 1")) << "still open";
  EXPECT_TRUE(SoundManager::Instance().audioSrc.playing()) << "the clock is heard as well";
  answer(true);
  play.help("Answer Twice Hint");
  // A wrong first choice leaves the question open and counts for nothing yet, so there is still
  // one right answer until the second choice.
  play.choose(false);
  player.step(0.7);
  EXPECT_EQ(game().CorrectAnswersCount(), 1);
  answer(true);
  EXPECT_EQ(game().CorrectAnswersCount(), 2);
  for (const auto& hint : Stage::get().find<QuestionChoicesPanel>()->hints)
    EXPECT_FALSE(hint->node().shown() && hint->button->interactable()) << "all coins are spent";
  EXPECT_EQ(coins(), 3 * price) << "until the game is sent";
  // Finishes without another right answer. Sending the game then takes all three prices at once.
  play.playOn(0);
  EXPECT_EQ(coins(), 0);
}

TEST_F(TournamentGame, IsContinuedOnlyByWhoeverHasPlayedIt) {
  join();
  PlayerClient sibling(server.settings());
  sibling.signUp();
  server.setPlayer(sibling.id, "level", 8);
  sibling.attend();
  server.fillTournaments();
  hear("Play");
  play.start();
  answer(true);

  auto handOver = [this](const std::string& name, const std::string& refresh, const std::string& access) {
    close();
    // The tokens and the name are exchanged while the game is closed, so that the next start signs
    // in as the other player.
    Network::SaveJwtToken(refresh, access);
    Network::SaveUserName(name);
    kill();
  };
  // Copied before the first handOver overwrites them; without these the first player couldn't come
  // back.
  const std::string name = me().username, refresh = Network::refreshToken(), access = Network::accessToken();
  handOver(sibling.name, sibling.refreshToken, sibling.accessToken);
  EXPECT_EQ(me().id, sibling.id);
  // The sibling is in the same tournament but must get a game of their own, and the first player's
  // must still be there afterwards.
  EXPECT_TRUE(player.sees("Play") && !player.sees("Continue"));
  handOver(name, refresh, access);
  play.start("Continue");
  EXPECT_EQ(game().CorrectAnswersCount(), 1);
}

TEST_F(TournamentGame, BeginsAnewWhenItsFileIsDamaged) {
  joinFull();
  const std::string file = savedGame();
  play.start();
  answer(true);
  restart();
  auto bytes = Files::read(file).value();
  Files::write(file, bytes.substr(0, bytes.size() / 2));  // as a failing disk leaves it
  press("Tournament Game");
  listen();
  EXPECT_FALSE(player.sees("Continue"));
  play.start();
  EXPECT_EQ(game().CorrectAnswersCount(), 0);
  // Four right answers out of eleven; the last question is then answered wrongly, so the score
  // stays 4.
  for (int i = 0; i < 11; ++i) answer(i < 4);
  play.choose(false);
  player.see("Time Over");
  player.settle();
  press("Report");
  press(AssetUpdateManager::Instance().GetReasonData().at(1).title);
  press("Confirm");
  press("Yes");  // and it goes on by itself
  EXPECT_TRUE(player.sees("Waiting for Results"));
  EXPECT_EQ(ownScore(), 4);
}

// The pictures are there to be looked at.
TEST_P(TournamentQuestions, AreAskedAndJudged) {
  joinFull();
  player.tap("Play");
  player.see("Tap_To_See_Question");
  player.settle();
  look("card");
  player.tap("Question Card");
  play.seeQuestion();
  play.help("Popular Answers Hint");
  look("popular");
  play.choose(false);
  player.step(0.4);
  look("wrong");
  play.goOn();
  play.seeQuestion();
  play.help("Remove Two Hint");
  look("two_removed");
  play.choose(true);
  player.step(0.4);
  look("right");
  player.see("Time Over");
  player.settle();
  look("after_question");
  press("Share");
  player.see("ShareSheet");
  player.settle();
  look("shared");
  press("Close");
  press("Report");
  EXPECT_TRUE(player.sees("Report Reasons"));
  leave();
  player.tap("Continue");
  play.seeQuestion();
  player.step(100);
  look("half_time");
  // The lost request keeps the game on the device, so that both states can be pictured, before and
  // after it is sent.
  server.loseRequest(kSubmit);
  player.see("Synchronize", 100);
  player.settle();
  look("not_sent");
  press("Synchronize");
  look("sent");
}

INSTANTIATE_TEST_SUITE_P(Languages, TournamentQuestions, testing::Values("ar", "fa", "en"),
                         [](const auto& info) { return std::string(info.param); });
