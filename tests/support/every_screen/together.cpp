/*
 * Shows the screens that are about other people: friends, the clan, a game between clans and the
 * rankings. The player moves through the pages, while layla_, wide_ and the server do what others
 * would do, and the waiting steps let their doings arrive before a look. An open stays on the page
 * it has reached, which a later leave or press closes, whereas a glance needs no leave. clan_ is
 * shared: clan() works with the one it finds there, and clanGame() replaces it with a clan that is
 * ready to play.
 */
#include "features/clan/clan_members.h"
#include "features/ranking/rank_list.h"
#include "support/clan_game_play.h"
#include "support/every_screen/every_screen.h"

namespace velmora {

void EveryScreen::friends() {
  open("Party", "friends");
  open("Friend", "friend_popup");
  leave();
  open("Edit Friends", "friends_chosen");
  press("Select");
  open("Remove Friends", "friends_removal");
  leave();
  press("Cancel");
  glance("Invite Friends", "friends_invitation");
  press("Home");
}

void EveryScreen::clan() {
  // The player owns the clan before wide_ asks to join, so that the request comes to somebody who
  // can reject it on the next screen.
  server.joinClan(me().id, clan_, "OWNER");
  wide_->renew();  // hours have passed
  wide_->joinClan(clan_);
  home();
  open("Clan", "clan_join_request");
  press("Reject");
  // What people write follows the language of the run, so that a picture doesn't mix two.
  layla_->say(clan_, language_ == "en" ? "Good evening!" : "مساء الخير!");
  press("Write");
  player.type("Write Message", language_ == "en" ? "Hello" : "أهلاً");
  press("Send");
  look("clan_chat");
  glance("Clan Rules", "clan_rules");
  glance("Donate", "clan_donation");
  open("Clan Profile", "clan_profile");
  player.scrollTo("Categories");
  look("clan_profile_below");
  glance("Edit Clan", "clan_edit");
  leave();
  open("Clan_Members", "clan_members");
  glance("Participants", "clan_participants");
  const auto members = Stage::get().root().allInChildren<ClanMemberCell>(false);
  // Taps a member who isn't the player. The comparison serves as an index: if the first cell is
  // the player's it is true, so cell 1 is taken, otherwise cell 0. At least two cells are needed
  // when the player comes first, else at() throws.
  player.tap(*members.at(members[0]->username->text() == me().username)->username->node().parent());
  look("clan_member");
  leave();
  glance("Invite Friends", "clan_invitation");
  open("Advertise", "clan_own_adverts");
  open("New Advert", "clan_new_advert");
  glance("Choose Category", "clan_advert_categories");
  // The first leave closes the new advert, the second the clan's own adverts, which brings back
  // the page with Clan_History.
  leave();
  leave();
  open("Clan_History", "clan_history_empty");
  press("Home");
}

void EveryScreen::clanGame() {
  ClanGamePlay play{{player}};
  clan_ = server.readyClan(me().id);
  home();
  press("Clan");
  open("Clan Game", "clan_game_question");
  open("Yes", "clan_game_waiting");
  // An opponent can be found only once the player has asked for a game, so this follows the
  // waiting page.
  server.findOpponent(clan_);
  hear("Play");
  look("clan_game_begun");
  open("Clan Game", "clan_game");
  play.begin(1);
  look("clan_game_card");
  player.tap("Question Card");
  play.seeQuestion();
  look("clan_game_round");
  play.playOn(7);
  // No number is given, so the other clan plays the first round that is free for it. Its result
  // reaches the game by a message, hence the wait below; rounds[0] there is the round that begin
  // and cell call 1.
  server.memberPlays(clan_, {.other = true, .correct = 6});
  player.waitFor(
      [&] { return play.page().clanGame->rounds[0]->GetOpponentStatus() != ClanRoundStatus::PLAYING; },
      "the other clan's round");
  look("clan_game_played");
  player.tap(play.cell(1).user->node());
  look("clan_game_answers");
  leave();
  glance("Other Clan", "clan_game_other_clan");
  server.endClanGame(clan_, 1);
  hear("Clan_Game_Finished");
  look("clan_game_over");
  leave();
  open("Clan_History", "clan_history");
  glance("Past Game", "clan_past_game");
  press("Home");
  player.see("Claim");
  look("clan_game_prize");
  open("Claim", "clan_game_prize_claimed");
}

void EveryScreen::rankings() {
  open("Statistics", "statistics");
  // The first pair alone names its type. The loop takes the element type from it, and the plain
  // braces after it are converted to that, so the first entry must stay a std::pair.
  for (const auto& [ranking, name] : {std::pair("Score Ranking", "ranking_score"),
                                      {"Level Ranking", "ranking_level"},
                                      {"Weekly Ranking", "ranking_week"},
                                      {"Writers' Ranking", "ranking_writers"},
                                      {"Tournament Ranking", "ranking_tournaments"},
                                      {"Clan Ranking", "ranking_clans"}})
    glance(ranking, name);
  press("Weekly Ranking");
  glance("Info Button", "ranking_week_prizes");
  leave();
  press("Clan Ranking");
  player.tap(Stage::get().root().allInChildren<RankCell>(false).front()->rowButton->node());
  look("ranking_clan_popup");
  // One leave each for the popup, the ranking and the statistics.
  leave();
  leave();
  leave();
}

}  // namespace velmora
