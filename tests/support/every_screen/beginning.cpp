/*
 * Brings a fresh phone through registration and turns the newcomer into a rich player with two
 * acquaintances. start() enters as a guest; newcomer() then gives the account a name and raises
 * its numbers on the server. withoutClan() makes wide_, layla_ and clan_, which outlive it, since
 * later parts meet the same people. meetPeople() lets those two act through their own clients, so
 * that the inbox has something to show.
 */
#include "features/clan/clan_cell.h"
#include "storage/category_table.h"
#include "support/every_screen/every_screen.h"

namespace velmora {

void EveryScreen::start() {
  Phone::open();
  player.step(2);
  // look() would first wait for stillness, and by then loading may have given way to the
  // registration.
  lookNow("loading");
  player.see("Play_As_Guest");
  look("registration");
  open("Have_Account", "sign_in");
  glance("Forgot_Password", "forgotten_password");
  open("Login Button", "error");
  press("OK");
  leave();
  player.tap("Play_As_Guest");
  player.see("Referral Popup");
  look("greeting");
  leave();
  player.step(1);
  look("first_step");
  knowTheGame();
  home();
}

void EveryScreen::newcomer() {
  look("main_newcomer");
  open("Inbox", "inbox_card");
  open("Follow Card", "web_page");
  press("OK");
  leave();
  glance("Clan", "clan_locked");
  glance("Record", "record_locked");
  glance("Star League", "tournament_locked");
  open("Sign_Up", "sign_up");
  fillInAccount(language_ == "en" ? "Salma Q" : "سلمى ق");
  open("Save", "signed_up");
  press("OK");
  // These change the player on the server; home() below restarts the program, so the next part
  // begins with the new numbers.
  become("level", 1234);
  become("coins", 123456);
  become("hearts", 5);
  become("points", 9000);
  become("record", 41);
  home();
}

// The ways into a clan.
void EveryScreen::withoutClan() {
  const auto join = [this](const std::string& name) {
    auto one = std::make_unique<PlayerClient>(server.settings(), language_);
    one->signUp(name);
    server.setPlayer(one->id, "level", 1234);
    server.setPlayer(one->id, "coins", 9000);
    server.setPlayer(one->id, "hearts", 5);
    one->load();
    return one;
  };
  wide_ = join("WWWWWWWWWWWWWWWW");
  layla_ = join("Layla");
  clan_ = layla_->foundClan("WWWWWWWWWWWWWWWW");
  layla_->data("/clan/edit", {{"ClanID", std::to_string(clan_)},
                              {"title", "WWWWWWWWWWWWWWWW"},
                              {"description", "We play"},
                              {"type", "PRIVATE"},
                              {"min_level", "6"}});
  server.fillClan(clan_, 8);
  layla_->data("/clan/create_advertise",
               {{"category_id", std::to_string(CategoryTable().GetAllData(true)[0].id)}});

  open("Clan", "clan_adverts");
  player.tap(Stage::get().root().allInChildren<ClanAdCardController>(false).front()->node());
  look("clan_popup");
  leave();
  open("Search", "clan_search");
  open("Filter Clans", "clan_filter");
  leave();
  player.type("Clan's Name", "(no such clan)");
  open("Search Clans", "clans_not_found");
  open("Create_Clan", "clan_creation");
  press("Home");
}

void EveryScreen::meetPeople() {
  const std::string id = std::to_string(me().id);
  // The invitation goes out first and the program is opened again after it, so this look shows
  // what waits for a player at the start.
  layla_->inviteToClan(me().id);
  close();
  Phone::open();
  seeMainScreen();
  look("inbox_clan_invitation");
  press("Reject");
  press("Close");
  getOnline();
  for (auto* other : {wide_.get(), layla_.get()}) {
    other->data("/player/newfriend", {{"player_id", id}});
    hear("Do_You_Want_Accept_Friend_Request");
    // Only Layla adds a challenge, and the look comes before her requests are accepted, so that
    // the inbox holds both kinds at once. The loop below then accepts until nothing is left.
    if (other == layla_.get()) {
      other->data("/game/invite", {{"player_id", id}});
      hear("Do_You_Want_To_Accept_Challenge");
      look("inbox_requests");
    }
    while (player.sees("Accept")) press("Accept");
  }
  // The game is found at the back of the list, so the invitation has to settle before its id is
  // read for the refusal.
  me().GameInvite(wide_->id, {}, {}, false);
  player.settle();
  wide_->data("/game/reject", {{"game_id", std::to_string(me().games.back()->id)}});
  hear("Opponent_Rejected");
  look("inbox_news");
  open("Events", "inbox_events");
  press("Close");
}

}  // namespace velmora
