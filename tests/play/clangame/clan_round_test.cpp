/*
 * Plays single rounds of a clan game through crashes, lost calls, absences, hints and the doings
 * of others, and checks that answers, score and coins come out right. A round keeps a copy in a
 * file on the device, from which it goes on after a restart, and it is sent to the server when its
 * ten questions are over. Until then the score and the coins shown stay as they were. The last
 * test walks through the question pages in three languages and takes pictures.
 */
#include "core/utils.h"
#include "features/clan/clan_main.h"
#include "support/clan_round_fixture.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

constexpr auto kSubmit = "/clan/game/submit";

struct ClanRounds : ClanRoundPlayer {
  using ClanRoundPlayer::ClanRoundPlayer;

  // The program ends without a chance to say so: only what has been written by then is there.
  void crash() {
    // The name and the bytes must be taken before close(), which may still write. Putting the
    // bytes back undoes such a late write, so the restart finds just what a sudden end would have
    // left.
    const std::string name = round().CopyName();
    const std::string file = Files::dataFolder() + "/" + name;
    GameFile(name, me().id).Load();  // waits until it is written
    const auto bytes = Files::read(file).value();
    close();
    Files::write(file, bytes);
    restart();
  }
  // Waits for the next question at the end, so it can't be used for the tenth.
  void answer(bool correctly) {
    choose(correctly);
    play.goOn();
    play.seeQuestion();
  }
  int price(HintType hint) const { return AppConstants::hintPriceTable[hint]; }
};

struct ClanQuestions : ClanRounds, testing::WithParamInterface<const char*> {
  ClanQuestions() : ClanRounds(GetParam()) {}
  void look(const std::string& name) { picture(std::string("clan_round/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_F(ClanRounds, GoOnAfterTheProgramHasEndedAtAnyStep) {
  ASSERT_TRUE(offers("Play"));
  begin();
  crash();  // before the first question
  EXPECT_TRUE(offers("Continue"));
  start();
  EXPECT_EQ(round().currentQuestionNumber, 1);
  // An open question is used up by the crash, or the player could look at it and come back with
  // fresh time. So the round goes on with question 2.
  crash();  // with a question open: it is lost
  start();
  EXPECT_EQ(round().currentQuestionNumber, 2);
  play.help("Remove Two Hint");
  choose(true);
  // The choice has been written before it is judged, so it counts although the player never saw
  // the outcome.
  crash();  // while the answer is judged
  start();
  EXPECT_EQ(round().CountMyCorrectAnswers(), 1);
  // Answers questions 3 to 9. With question 2 that makes 8 right, while 1 and 10 are lost to
  // crashes.
  for (int i = 3; i < 10; ++i) answer(true);
  crash();  // with the last question open
  // All ten questions are used up, so there is nothing to continue and the tap below only sends
  // the round.
  EXPECT_FALSE(offers("Continue"));
  const int before = coins();
  server.loseReply(kSubmit);
  tapRound();
  player.settle();
  restart();  // before the reply has come
  EXPECT_FALSE(offers("Synchronize"));
  EXPECT_EQ(score(), "8");
  EXPECT_EQ(coins(), before - price(HintType::removeTwoWrong));
}

TEST_F(ClanRounds, AreSentOnceWhenThereIsAConnectionAgain) {
  start();
  play.help("Popular Answers Hint");
  // Taken after the hint was used, since the coins shown drop only when the round is sent. Two
  // attempts at sending must cost the price once.
  const int before = coins(), cost = price(HintType::popularAnswers);
  server.loseRequest(kSubmit);
  playOn(7);
  press("OK");
  EXPECT_TRUE(offers("Synchronize"));
  EXPECT_EQ(score(), "0") << "nobody else sees it yet";
  restart();
  EXPECT_TRUE(offers("Synchronize"));
  server.loseReply(kSubmit);
  tapRound();
  player.settle();
  press("OK");
  EXPECT_FALSE(offers("Synchronize")) << "the server has it";
  EXPECT_EQ(score(), "7");
  restart();
  EXPECT_FALSE(offers("Synchronize"));
  EXPECT_EQ(score(), "7");
  EXPECT_EQ(coins(), before - cost);
}

TEST_F(ClanRounds, AreDealtAnewWhenThisDeviceKnowsNothingOfTheirStart) {
  // The server has begun the round, but its questions never got to the device, so the cell offers
  // to continue a round that has no copy here.
  server.loseReply("/clan/game/play");
  tapRound();
  player.settle();
  press("OK");
  EXPECT_TRUE(offers("Continue"));
  start();
  answer(true);
  server.memberPlays(clan, {.other = true, .number = 1, .correct = 6});  // meanwhile
  const std::string kept = Files::dataFolder() + "/" + round().CopyName();
  close();
  EXPECT_TRUE(Files::exists(kept));
  // Without the copy the answer given above is gone. The round begins at question 1 again and ends
  // with 4, not 5, and the opponents' result stays hidden until then.
  Files::remove(kept);
  restart();
  EXPECT_TRUE(offers("Continue"));
  EXPECT_TRUE(player.sees("Hidden Result"));
  start();
  EXPECT_EQ(round().currentQuestionNumber, 1);
  playOn(4);
  EXPECT_EQ(score(), "4");
  EXPECT_FALSE(player.sees("Hidden Result"));
  EXPECT_EQ(round().CountOpponentCorrectAnswers(), 6);
}

TEST_F(ClanRounds, GiveEachQuestionItsOwnTime) {
  start();
  const auto& timer = *Stage::get().find<QuestionTimer>();
  const auto whole = static_cast<float>(round().GetCurrentQuestion().time);
  EXPECT_NEAR(timer.secondsLeft(), whole, 1.5);
  play.help("Freeze Hint");
  // Without the freeze 8 seconds would be gone, far outside the tolerance of 2.5.
  player.step(8);
  EXPECT_NEAR(timer.secondsLeft(), whole, 2.5);
  player.see("Time Over");
  // A choice of 0 stands for a question that ran out unanswered.
  EXPECT_EQ(round().GetLastAnswer().choice, 0);
  play.goOn();
  play.seeQuestion();
  EXPECT_NEAR(timer.secondsLeft(), whole, 1.5);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(5);
  player.back();
  player.step(1);
  // The 5 seconds on the other page and 1 after the return make 6.
  EXPECT_NEAR(timer.secondsLeft(), whole - 6, 2.5) << "a link leads elsewhere, and the time goes on";
  // Longer than what is left, so question 2 runs out during the absence and is not given anew.
  leaveFor(whole);
  player.see("Time Over");
  EXPECT_EQ(round().currentQuestionNumber, 2);
}

TEST_F(ClanRounds, TheirHintsGetDearerAndAreNeverMoreThanThePlayerCanPay) {
  const int cost = price(HintType::answerTwice);
  // Enough for exactly two uses: the first costs the plain price and the second twice that, 3 *
  // cost together.
  server.setPlayer(me().id, "coins", 3 * cost);
  restart();
  start();
  for (const bool correctly : {true, false}) {
    play.help("Answer Twice Hint");
    choose(false);
    player.step(0.7);
    EXPECT_TRUE(player.sees("Choice 1")) << "still open";
    const int first = round().GetCurrentQuestion().correctAnswer;
    // The wrong tap has to stay within the four choices and miss the right one: for a
    // correctAnswer of 2 it is Choice 4, for 3 it wraps round to Choice 1.
    correctly ? choose(true) : player.tap("Choice " + std::to_string((first + 1) % 4 + 1));
    play.goOn();
    play.seeQuestion();
  }
  EXPECT_EQ(round().CountMyCorrectAnswers(), 1);
  for (const auto& hint : Stage::get().find<QuestionChoicesPanel>()->hints)
    EXPECT_FALSE(hint->button->interactable()) << "all coins are spent";
  EXPECT_EQ(coins(), 3 * cost) << "until the round is sent";
  playOn(0);
  EXPECT_EQ(coins(), 0);
}

TEST_F(ClanRounds, GoOnWhateverOthersDoMeanwhile) {
  start();
  answer(true);
  server.memberPlays(clan, {.other = true, .number = 1, .correct = 6});
  server.memberPlays(clan, {.number = 2, .correct = 3});
  player.waitFor([this] { return round().GetOpponentStatus() == ClanRoundStatus::PLAYED; }, "the event");
  answer(true);
  playOn(5);
  // Two right answers, five more from playOn and the clan mate's 3 make 10.
  EXPECT_EQ(score(), "10");
  EXPECT_EQ(cell().opponent->percentage->text(), Utils::FormatPercent(60));
}

TEST_F(ClanRounds, AreLostWithTheirGame) {
  start();
  answer(true);
  server.endClanGame(clan, -1);
  // The game is over on the server before the round is done. The answers can't count any more, and
  // no unsent copy may stay behind to be offered again.
  playOn(9);
  press("OK");
  EXPECT_TRUE(player.sees("Clan_Game_Finished"));
  EXPECT_FALSE(offers("Synchronize"));
  EXPECT_FALSE(ClanGame::HasUnsentRounds(screen().game->gameId));
}

TEST_F(ClanRounds, LeadBackWhoeverIsRemovedFromTheClanMeanwhile) {
  PlayerClient leader(server.settings());
  leader.signUp();
  server.joinClan(leader.id, clan, "OWNER");
  start();
  answer(true);
  leader.remove(me().id);
  player.waitFor([this] { return !me().HasClan(); }, "the removal");
  // The removal must not tear the open round away. The player finishes it, and the notice comes
  // after the failed sending.
  playOn(5);
  press("OK");
  player.see("kick");
  player.settle();
  leave();
  press("Clan");
  EXPECT_TRUE(Stage::get().find<WithoutClanController>()) << "they may look for another one";
}

// The pictures are there to be looked at.
TEST_P(ClanQuestions, AreAskedAndJudged) {
  server.memberPlays(clan, {.number = 2, .correct = 7});
  restart();
  look("game");
  begin();
  look("card");
  player.tap("Question Card");
  play.seeQuestion();
  look("question");
  play.help("Popular Answers Hint");
  look("popular");
  choose(false);
  player.step(0.4);
  look("wrong");
  play.goOn();
  play.seeQuestion();
  play.help("Remove Two Hint");
  choose(true);
  player.step(0.4);
  look("right");
  player.see("Time Over");
  player.settle();
  look("after_question");
  player.tap("Continue");
  play.seeQuestion();
  play.help("Freeze Hint");
  look("frozen");
  playOn(4);
  look("end");
  // The mate's 7, one right answer after the wrong first one, and four from playOn.
  EXPECT_EQ(score(), "12");
}

INSTANTIATE_TEST_SUITE_P(Languages, ClanQuestions, testing::Values("ar", "fa", "en"),
                         [](const auto& info) { return std::string(info.param); });
