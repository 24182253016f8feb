/*
 * Plays the record mode at random while things go wrong, and checks that client and server agree
 * at the end. Each move may first disturb the game by an absence, the back key, an ended token, a
 * lost message or a link, and then taps something that is on the screen. When a game is over, the
 * record, last score, coins and hearts are noted and compared after a restart. The log of the
 * disturbances is printed with a failure.
 */
#include <algorithm>

#include "core/main_thread.h"
#include "support/disturbed.h"
#include "support/record_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/loading.h"

using namespace velmora;

namespace {

struct DisturbedRecord : Disturbed<RecordPlayer> {
  void disturb() {
    // Eight of the 24 values disturb the game, the other 16 leave it alone, so that games also
    // make progress.
    switch (any(24)) {
      case 0:
        log += "away\n";
        return leaveFor(any(2) ? 3 : 95);
      case 1:
      case 2:
        log += "back\n";
        return player.back();
      case 3:
        if (MainThread::idle()) server.endTokens();  // what is sent again has a new one, which lasts
        return;
      case 4:
      case 5:
      case 6:
        // The submission stands here twice among six entries and is thus lost more often than any
        // single one of the others.
        return loseOneOf({"/record/game/submit", "/record/game/submit", "/record/game/survive",
                          "/record/hint/answer_skip", "/record/hint/answer_again",
                          "/record/hint/delete_wrong"});
      case 7:
        log += "a link to the settings\n";
        return lookAtSettings();
      default:
        return;
    }
  }
  void lookAtSettings() {
    DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
    player.step(0.5 + any(4));
    // Goes back at most five times, until the game or its result is on the screen. It waits for a
    // running request before each press.
    for (int i = 0; i < 5 && !game().node().shown() && !player.sees("Try Again"); ++i) {
      player.stepUntil([] { return !Loading::IsActive(); }, "a reply");
      player.back();
      player.step(0.5);
    }
  }
  void act() {
    static const char* const extras[] = {"Freeze Hint",       "Remove Two Hint", "Popular Answers Hint",
                                         "Answer Twice Hint", "Question Card",   "Decline"};
    if (Loading::IsActive()) return player.stepUntil([] { return !Loading::IsActive(); }, "a reply");
    // One move in four tries an extra. If that isn't on the screen, the tap fails and the move
    // goes on below.
    if (any(4) == 0 && tap(extras[any(6)])) return;
    // Usually the right answer, otherwise one of the four at random, which may happen to be right
    // as well.
    const int choice = any(6) ? right() : any(4) + 1;
    // The order matters: messages are closed first and answers come last. The first button that
    // can be tapped ends the move.
    for (const auto& what :
         {std::string("Retry"), std::string("OK"), std::string("Survive"), std::string("Enter Zone"),
          std::string("Go On"), std::string("Continue"), "Choice " + std::to_string(choice)})
      if (tap(what)) return;
  }
};

}  // namespace

TEST_F(DisturbedRecord, EndsAndCountsTheSameOnBothSides) {
  server.setPlayer(me().id, "hearts", 5);
  for (int games = 0, best = 0; games < 2; ++games) {
    log += "a new game\n";
    for (int moves = 0; !game().node().shown() && moves < 100; ++moves) {
      if (!tap("Start Record")) tap("OK");
      player.step(0.3);
      player.stepUntil([] { return !Loading::IsActive(); }, "the start");
    }
    // The limit keeps a stuck game from running forever. The check for "Try Again" then fails and
    // shows the log.
    for (int moves = 0; game().node().shown() && moves < 3000; ++moves) {
      disturb();
      player.step(any(5) * 0.1);
      act();
    }
    player.settle();
    ASSERT_TRUE(player.sees("Try Again")) << log;
    const int last = score();
    // The best of both games: after 7 and then 4 points the record stays 7, while the last score
    // is 4.
    best = std::max(best, last);
    EXPECT_EQ(me().allTimeRecord, best) << log;
    const int coinsLeft = coins(), hearts = me().hearts.amount;
    restart();
    EXPECT_EQ(me().allTimeRecord, best) << log;
    EXPECT_EQ(me().lastScoreRecord, last) << log;
    EXPECT_EQ(coins(), coinsLeft) << log;
    EXPECT_EQ(me().hearts.amount, hearts) << log;
    press("Record");
  }
}
