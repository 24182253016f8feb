/*
 * Checks what the board of a match shows in each state, how it follows events about the opponent,
 * and which events must leave it unchanged. Rounds are written as short texts with one sign for
 * each answer; `seen` reads the board back into similar text, so that expectations can be compared
 * as a whole. `show` puts up the page for a game, `event` delivers news to it, and the tests then
 * look at both the page and the player's model.
 */
#include "config/server_flags.h"
#include "core/push_event_type.h"
#include "core/settings.h"
#include "features/questions/question_preview.h"
#include "platform/links.h"
#include "support/board_fixture.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

using enum GameState;

// What one sees of a round: both sides' answers, or the word in their place, and its category.
std::string seen(const BoardRound& round) {
  auto side = [](const BoardSide& side) {
    std::string text;
    for (const auto& result : side.results) {
      const bool drawn = result->alpha() > 0;
      // A circle that isn't drawn must not react to taps either. This is checked each time a board
      // is read.
      EXPECT_EQ(result->node().need<Button>().interactable(), drawn);
      // Any picture but the one for a correct answer counts as wrong, so a late answer reads like
      // a wrong one: "+0+" comes back as "+-+".
      if (drawn) text += result->picture().name == "Images/correctAnswerCircle" ? '+' : '-';
    }
    if (side.stateGround->node().active()) text += side.state->text();
    return text;
  };
  return side(*round.user) + "|" + side(*round.opponent) +
         (round.hiddenResult->node().active() ? "???" : "") +
         (round.categoryTitle->node().active() ? "|" + round.categoryTitle->text() : "");
}

std::string seen(const GameSceneController& page) {
  std::string text;
  // A round that shows nothing reads as a single bar and is left out, so the expected texts name
  // only rounds with something in them.
  for (const auto& round : page.board->rounds)
    if (const std::string one = seen(*round); one != "|") text += one + "\n";
  return text;
}

// The words shown in place of answers: your turn, the opponent's turn, surrender.
const std::string mine = "دورك", theirs = "دور المنافس", quit = "استسلام";

TEST_F(BoardPage, ShowsEachStateFromThePlayersSide) {
  struct {
    const char* name;
    GameState state;
    std::vector<Round> rounds;
    std::string seen;
    const char* button;
  } const cases[] = {
      {"new", CAN_PLAY_FIRST, {}, mine + "|\n", "Play"},
      {"first",
       CAN_PLAY_FIRST,
       {{"++-", "+--"}, {"+0+", "-++"}},
       "++-|+--|جغرافيا\n+-+|-++|كرة قدم\n" + mine + "|\n",
       "Play"},
      {"second",
       CAN_PLAY_SECOND,
       {{"++-", "+--"}, {"...", "-++"}},
       "++-|+--|جغرافيا\n" + mine + "|???|كرة قدم\n",
       "Play"},
      {"interrupted",
       CAN_PLAY_SECOND,
       {{"++-", "+--"}, {"+..", "-++"}},
       "++-|+--|جغرافيا\n+|???|كرة قدم\n",
       "Play"},
      {"waiting",
       WAITING_FOR_OPPONENT_PLAYER,
       {{"++-", "+--"}, {"0++", "..."}},
       "++-|+--|جغرافيا\n-++|" + theirs + "|كرة قدم\n",
       "Opponent_Turn"},
      {"opponent-opens",
       WAITING_FOR_OPPONENT_PLAYER,
       {{"++-", "+--"}, {"...", "..."}},
       "++-|+--|جغرافيا\n|" + theirs + "\n",
       "Opponent_Turn"},
      {"over", FINISHED, {{"++-", "+--"}, {"+++", "..0"}}, "++-|+--|جغرافيا\n+++|-|كرة قدم\n", "Again"},
      {"given-up",
       GIVE_UP,
       {{"++-", "+--"}, {"...", "-++"}},
       "++-|+--|جغرافيا\n" + quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n",
       "Again"},
      {"gave-up-after-a-late-answer",
       GIVE_UP,
       {{"++0", "..."}},
       "++-||جغرافيا\n" + quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n",
       "Again"},
      {"opponent-gave-up",
       STATE_OPPONENT_GIVEUP,
       {
           {"++-", "+--"},
           {"+++", "..."},
       },
       "++-|+--|جغرافيا\n+++|" + quit + "|كرة قدم\n|" + quit + "\n|" + quit + "\n|" + quit + "\n|" + quit +
           "\n",
       "Again"},
      {"never-begun",
       GIVE_UP,
       {},
       quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n" + quit + "|\n",
       "Again"},
  };
  for (const auto& each : cases) {
    auto& page = show(each.state, each.rounds);
    EXPECT_EQ(seen(page), each.seen) << each.name;
    EXPECT_TRUE(player.sees(each.button)) << each.name;
    picture(each.name);
  }
}

TEST_F(BoardPage, KeepsWhatIsNotForThePlayerYet) {
  // The opponent has opened the game.
  auto& first = show(CAN_PLAY_SECOND, {{"...", "+++"}});
  // Three right answers would show as 3 and give away what the board still hides, so the score
  // stays at 0 until the player has answered.
  EXPECT_EQ(first.opponentScore->text(), "0");
  // Nobody is found yet: there is nobody to befriend or to surrender to.
  auto& page = show(CAN_PLAY_FIRST, {}, false);
  EXPECT_TRUE(player.sees("Random_Opponent"));
  EXPECT_FALSE(page.giveUpButton->active());
  EXPECT_FALSE(page.addFriendButton->active());
}

// The data of an event about a move. The scores hide the two words of the same names above.
Json move(int mine, int theirs, Json round) {
  return Json::object({{"my_score", mine}, {"opponent_score", theirs}}).set("round", std::move(round));
}

// These are new totals, not additions: 1270 is what the player owns afterwards. What a match has
// brought comes separately, as "added_coins" and "added_xp".
Json gains(Json event) {
  return event.set("rank", 4).set("new_coin", 1270).set("new_score", 4300).set("current_xp", 138);
}

TEST_F(BoardPage, ATapOnACircleShowsTheQuestionAgain) {
  auto& page = show(FINISHED, {{"++-", "+--"}});
  // The third circle, which is the wrong answer in "++-".
  player.tap(page.board->rounds[0]->user->results[2]->node());
  player.settle();
  picture("question");
  EXPECT_TRUE(player.sees("نور الهدى"));
}

TEST_F(BoardPage, AQuestionBetweenClansNamesBothPlayersOnWhatTheyChose) {
  auto& page = show(FINISHED, {{"++-", "+--"}});
  auto* shown = SceneNavigator::OpenClonedPopup<PreviewPopupView>(page.questionPreview, page.node().parent());
  Answer mine, theirs;
  mine.choice = 3;
  theirs.choice = 2;
  const AbstractPlayer& other = CurrentGameHolder::Game->opponent;
  // Answers and players go in the same order, the opponent's before the player's own. Choices
  // count from 1 and the buttons from 0, so choice 3 puts the player's name on `answers[2]` and
  // choice 2 the opponent's on `answers[1]`.
  shown->Setup(CurrentGameHolder::Game->rounds[0]->questions[0], &theirs, &mine, &other, me, 1);
  EXPECT_EQ(shown->ownUsername->parent(), &shown->answers[2]->node());
  EXPECT_EQ(shown->opponentUsername->parent(), &shown->answers[1]->node());
  EXPECT_EQ(shown->opponentUsernameText->text(), "نور الهدى");
  EXPECT_EQ(shown->answers[1]->buttonWhiteImage->color(), shown->correctAnswerColor);
}

TEST_F(BoardPage, KnowsWhetherAFingerDragsIt) {
  auto& view = *show(CAN_PLAY_FIRST, {}).node().inChildren<MyScrollView>();
  // Shared with the listener, which stays with the view and may still be called when this function
  // has returned.
  const auto dragging = std::make_shared<bool>(false);
  // Stays true once a drag was seen, because by the time `drag` returns the finger is up again.
  view.scrolled.add([&view, dragging] { *dragging = *dragging || view.Dragging(); });
  EXPECT_FALSE(view.Dragging());
  player.drag({540, 600}, {540, 640});
  EXPECT_TRUE(*dragging);
  EXPECT_FALSE(view.Dragging());
}

TEST_F(BoardPage, FollowsTheOpponentsMoves) {
  auto& page = show(WAITING_FOR_OPPONENT_PLAYER, {{"++-", "..."}});
  player.step(0.6);
  // First the opponent answers round 1, then opens round 2. That makes it the player's turn to
  // play second, with the new answers hidden.
  event(PushEventType::OPPONENT_FINISH_SECOND, move(2, 1, round(1, {"++-", "+--"})));
  event(PushEventType::OPPONENT_FINISH_FIRST, move(2, 1, round(2, {"...", "+++"})));
  EXPECT_EQ(seen(page), "++-|+--|جغرافيا\n" + mine + "|???|كرة قدم\n");
  // From "+--" alone. The three right answers of round 2 are not counted in what is shown.
  EXPECT_EQ(page.opponentScore->text(), "1");
  EXPECT_EQ(me.GetGameById(42)->state, CAN_PLAY_SECOND);
  EXPECT_TRUE(player.sees("Play"));
  // The board shows game 42; the end of game 43 must not end it.
  MessagePipe::CreateEvent(PushEventType::GAME_FINISHED, gains(move(6, 0, Json())).set("game_id", 43), false);
  player.step();
  EXPECT_TRUE(page.giveUpButton->active()) << "the end of another one";
}

TEST_F(BoardPage, CelebratesAVictoryWithWhatItBrings) {
  show(WAITING_FOR_OPPONENT_PLAYER, {{"+++", "---"}, {"+++", "..."}});
  player.step(0.6);
  event(PushEventType::GAME_FINISHED, gains(move(6, 0, round(2, {"+++", "---"})))
                                          .set("added_coins", 20)
                                          .set("added_xp", 9)
                                          .set("level", 12)
                                          .set("max_xp", 600));
  player.step(0.5);
  picture("won");
  EXPECT_TRUE(player.sees("You_Win"));
  // The popup shows what was added, 20 coins, while the model takes the new total of 1270 as it
  // is.
  EXPECT_TRUE(player.sees("+20"));
  EXPECT_TRUE(player.sees("+9"));  // experience: the player has more of it from elsewhere
  EXPECT_EQ(me.coin->amount, 1270);
  EXPECT_EQ(me.level, 12);
  EXPECT_EQ(me.maxXp, 600);
}

TEST_F(BoardPage, TellsThatTheOpponentHasGivenUp) {
  auto& page = show(WAITING_FOR_OPPONENT_PLAYER, {{"+++", "..."}});
  player.step(0.6);
  event(PushEventType::OPPONENT_GIVE_UP, gains(Json::object({{"my_score", 3}, {"opponent_score", 0}})));
  player.settle();
  if (!player.sees("Code_110")) {  // behind the news that there is no server here, if that came first
    player.tap("OK");
    player.settle();
  }
  EXPECT_TRUE(player.sees("Code_110"));
  player.tap("OK");
  player.settle();
  EXPECT_TRUE(player.sees("You_Win"));
  // The event has totals but neither "added_coins" nor "added_xp", so the part of the result that
  // lists gains stays hidden.
  EXPECT_FALSE(page.result->gains->active()) << "this one has brought nothing";
  EXPECT_FALSE(page.giveUpButton->active());
}

// The move was made while the player was answering it: it must not take the answers away.
TEST_F(BoardPage, OldNewsChangesNothing) {
  auto& page = show(WAITING_FOR_OPPONENT_PLAYER, {{"++-", "+--"}, {"+++", "..."}});
  // This old event holds "..." for the player's round 1, although "++-" was given long ago, and
  // names a score of 2. Were it applied, the answers would vanish and the score would fall from 5,
  // which is 2 and 3 from both rounds.
  event(PushEventType::OPPONENT_FINISH_FIRST, move(2, 1, round(1, {"...", "+--"})));
  event(PushEventType::OPPONENT_FINISH_SECOND, move(2, 1, round(1, {"++-", "+--"})));
  player.step(0.6);
  EXPECT_EQ(seen(page), "++-|+--|جغرافيا\n+++|" + theirs + "|كرة قدم\n");
  EXPECT_EQ(page.userScore->text(), "5");
}

// The moves were on their way when the player gave up.
TEST_F(BoardPage, NoLateMoveBringsAMatchBackThatWasGivenUp) {
  show(GIVE_UP, {{"++-", "+--"}, {"+++", "..."}});
  player.step(0.6);
  // Both kinds of move are tried, since each would normally change whose turn it is: one completes
  // a round, the other opens the next.
  event(PushEventType::OPPONENT_FINISH_SECOND, move(5, 2, round(2, {"+++", "+--"})));
  EXPECT_EQ(me.GetGameById(42)->state, GIVE_UP);
  event(PushEventType::OPPONENT_FINISH_FIRST, move(5, 2, round(3, {"...", "+++"})));
  EXPECT_EQ(me.GetGameById(42)->state, GIVE_UP);
  EXPECT_TRUE(player.sees("Again"));
  EXPECT_FALSE(player.sees("Play"));
}

// The switch for it is off.
TEST_F(BoardPage, OpensTheGiftShopInBuildsThatHaveOne) {
  auto& page = show(WAITING_FOR_OPPONENT_PLAYER, {{"++-", "..."}});
  Node& button = page.giftShopButton->node();
  EXPECT_FALSE(button.active());
  // Switched on by hand, so that the button can be tried although its switch hides it.
  button.setActive(true);
  player.step();
  picture("gift-shop");
  std::string opened;
  // Installs the new opener and keeps the old one in a single step. It must be put back before
  // `opened` goes out of scope, as the lambda refers to it.
  const auto opener =
      std::exchange(Links::opener, [&](const std::string& address) { return opened = address, true; });
  player.tap(button);
  player.step(0.2);
  Links::opener = opener;
  EXPECT_TRUE(opened.starts_with(Settings::link("giftShop"))) << opened;
  EXPECT_TRUE(player.sees("Page_In_Browser"));
}

// Found while the player chose the category or played the first round.
TEST_F(BoardPage, GetsToKnowItsOpponentLate) {
  auto& page = show(WAITING_FOR_OPPONENT_PLAYER, {{"++-", "..."}}, false);
  player.step(0.6);
  // The game in the event has no rounds and another state. Only the opponent may be taken from it:
  // the player's "++-" and the waiting for the other side have to remain.
  event(PushEventType::OPPONENT_FOUND, Json::object().set("game", gameJson(CAN_PLAY_FIRST, {})));
  EXPECT_FALSE(player.sees("Random_Opponent"));
  EXPECT_EQ(seen(page), "++-|" + theirs + "|جغرافيا\n");
}

}  // namespace
}  // namespace velmora
