/*
 * Plays the game's contests to their end and shows the screens on the way: a search for an
 * opponent, a match, its chat, a tournament and a record run. The opponents are wide_ and layla_,
 * who act through their own clients, and the server, which is told when to let others answer or
 * time pass. Moments that pass by themselves are shown with lookNow(), the still ones with look().
 * Settings of AppConstants and of the server that are changed for one screen are set back before
 * the part ends.
 */
#include "config/app_constants.h"
#include "features/match/board.h"
#include "features/match/game_page.h"
#include "features/new_game/invite_popup.h"
#include "support/every_screen/every_screen.h"

namespace velmora {

void EveryScreen::newGame() {
  open("New Game", "new_game");
  player.scrollTo("Search Player");
  open("Search Player", "player_search");
  // The beginning of the name of wide_, so the search finds at least that player.
  player.type("Player's Name", "WWWW");
  player.enter();
  look("players_found");
  open("Player", "player_popup");
  glance("See_Profile", "other_profile");
  leave();
  // With a limit of 0 even the first game is one too many, so the button leads to the page about
  // limits instead of a search. The old limit returns before the real search below.
  const int limit = std::exchange(AppConstants::activeGameLimit, 0);
  open("Random Opponent", "game_limits");
  leave();
  leave();
  AppConstants::activeGameLimit = limit;
  AppConstants::directRandomGameButton = true;
  player.tap("New Game");
  player.see("Looking_For_Opponent");
  player.step(0.5);
  lookNow("opponent_search");
  AppConstants::directRandomGameButton = false;
  player.see("Board");
  look("board_alone");
  leave();
}

// Against the player with the widest name, up to the end.
void EveryScreen::match() {
  MatchPlayer match(player);
  const std::string id = std::to_string(me().id);
  // The reply is kept because wide_ needs the game's id to give up at the end.
  const Json game = wide_->data("/game/invite", {{"player_id", id}})["game"];
  hear("Do_You_Want_To_Accept_Challenge");
  press("Accept");
  press("Close");
  player.scrollTo(wide_->name);
  press(wide_->name);
  match.waitForTurn();
  look("board");
  glance("Info Button", "match_info");
  glance("Give Up", "match_give_up");
  glance("Opponent's Profile", "opponent_profile");
  match.tap("Play");
  player.see("Category 1");
  look("category_choice");
  player.tap("Category 1");
  player.see("Tap_To_See_Question");
  look("question_card");
  match.turnCard();
  look("question");
  match.answer(false);
  player.see("Time Over");
  look("answered");
  open("Report", "report_reasons");
  leave();
  // With the wrong answer above, this makes three questions, one wrong and two right, so the board
  // has both kinds to show.
  for (int i = 0; i < 2; ++i) {
    match.goOn();
    match.answer(true);
    player.see("Time Over");
  }
  match.goOn();
  player.see("Board");
  look("board_played");
  player.tap(*Stage::get().root().allInChildren<BoardSide>(false).front()->node().child("First Question"));
  look("answers_again");
  leave();
  leave();
  player.scrollTo(wide_->name);
  player.drag({540, 1300}, {540, 900});
  look("main_waiting");
  press(wide_->name);
  // Shown directly rather than through a button, beside the game's own node.
  InvitePopup::Show(Stage::get().find<GameSceneController>()->node().parent(), false);
  look("invite_popup");
  leave();
  // Has to come before wide_ gives up: the win then carries the player over the edge, and the new
  // level is shown before the result.
  server.almostNextLevel(me().id);
  wide_->data("/game/giveup", {{"game_id", game["id"].toText()}});
  hear("You_Win");
  player.see("Continue");
  look("level_up");
  press("Continue");
  look("match_won");
  press("OK");
  look("board_over");
  leave();
  player.scrollTo("Finished Game");
  look("main_finished");
}

void EveryScreen::conversation() {
  player.scrollTo("Layla");
  press("Layla");
  // The chat is opened only once its channel is there.
  MatchPlayer(player).waitForChannel();
  open("Chat", "match_chat");
  player.type("Write Message", language_ == "en" ? "Hello (again)!" : "سلام (Hello)!");
  player.tap("Send");
  look("match_chat_written");
  open("Chat Menu Button", "match_chat_menu");
  open("Report Chat", "match_chat_report");
  leave();
  leave();
  leave();
}

void EveryScreen::tournament() {
  TournamentPlay play{{player}};
  open("Star League", "tournament_entry");
  press("Join");
  player.step(1.1);
  look("tournament_waiting");
  glance("Info Button", "tournament_rules");
  // wide_ joins first and the server fills the remaining places, so that the tournament can begin
  // with the widest name in it.
  wide_->attend();
  server.fillTournaments();
  hear("Play");
  look("tournament_begun");
  player.tap("Play");
  player.see("Tap_To_See_Question");
  look("tournament_card");
  player.tap("Question Card");
  play.seeQuestion();
  look("tournament_question");
  play.playOn(12);
  look("tournament_played");
  // How the others answer is settled before they are let loose, and then time is moved on so that
  // the tournament ends without a real wait. They are stopped again below, since the following
  // parts expect them to keep still.
  server.opponentsAnswer(0, 1);
  server.opponents(true);
  server.letPass(3700);
  hear("Share");
  look("tournament_over");
  open("Review", "tournament_review");
  leave();
  player.tap("Share");
  player.see("ShareSheet");
  look("share_sheet");
  press("Close");
  server.opponents(false);
  leave();
}

void EveryScreen::record() {
  open("Record", "record");
  glance("Help", "record_help");
  open("Record Ranking", "record_ranking");
  open("All_Time", "record_ranking_all_time");
  open("Clans", "record_ranking_clans");
  leave();
  open("Categories", "record_categories");
  glance("Ranking", "record_category_ranking");
  leave();
  press("Start Record");
  player.see("Enter Zone");
  player.step(0.3);
  look("record_zone");
  player.tap("Enter Zone");
  player.see("Choice 1");
  look("record_question");
  const int right = server.rightChoice(me().id);
  player.tap("Choice " + std::to_string(right));
  player.see("Go On");
  player.step(0.6);
  lookNow("record_answered");
  while (!player.sees("Decline")) {  // each rocket forgives one mistake
    if (player.sees("Go On")) player.tap("Go On");
    player.see("Choice 1");
    player.step(0.5);
    // Turns the right choice into a wrong one that still exists: 2 becomes 3, and 4 becomes 1.
    player.tap("Choice " + std::to_string(server.rightChoice(me().id) % 4 + 1));
    // Which of the two comes depends on whether a rocket was left to forgive the mistake, so both
    // are waited for.
    player.stepUntil([&] { return player.sees("Go On") || player.sees("Decline"); }, "the result");
  }
  player.step(0.6);
  lookNow("record_second_chance");
  player.tap("Decline");
  player.see("Go On");
  player.step(0.2);
  player.tap("Go On");
  player.see("Try Again");
  look("record_over");
  press("Back");
  press("Home");
}

}  // namespace velmora
