/*
 * Picks one mishap at random, notes it in `done` for the failure message and sets it off, either
 * in the test server, in the advert script or by restarting the game. Some mishaps are a single
 * call, others play out a small story with a second device, a clan or a new settings file.
 * Afterwards endTrouble resets the advert script and brings back a lost connection.
 */
#include "core/settings.h"
#include "net/token_store.h"
#include "platform/ads.h"
#include "restless_player.h"

// What goes wrong behind the screen.
namespace velmora {

// One that the game uses, since it has asked there before.
std::string RestlessPlayer::pathAskedBefore() {
  // A set counts a path once however often it was asked, so rare requests are as likely as
  // frequent ones. A path runs from the slash to the next colon: " /clan/load:" gives
  // "/clan/load". At least one must have been logged, or there is nothing to pick.
  std::set<std::string> paths;
  const std::string log = server.log();
  for (size_t at = 0; (at = log.find(" /", at)) != log.npos; ++at)
    paths.insert(log.substr(at + 1, log.find(':', at) - at - 1));
  return *std::next(paths.begin(), static_cast<std::ptrdiff_t>(hands.below(paths.size())));
}

void RestlessPlayer::trouble() {
  const std::string path = pathAskedBefore();
  std::string asked = path;
  if (const size_t star = path.find('*'); star != path.npos) asked.replace(star, 1, std::to_string(id));
  const std::pair<const char*, std::function<void()>> all[] = {
      {"refused", [&] { server.refuse(path); }},
      {"lost request", [&] { server.loseRequest(asked); }},
      {"lost reply", [&] { server.loseReply(asked); }},
      {"tokens", [&] { server.endTokens(); }},
      {"level", [&] { server.almostNextLevel(id); }},
      {"expired",
       [&] {
         if (!me().games.empty()) server.expireGame(hands.anyOf(me().games)->id);
       }},
      {"no connection",
       [&] {
         connected_ = false;
         server.connection(false);
       }},
      {"no adverts", [] { AdNetwork::script.fills = false; }},
      {"broken adverts", [] { AdNetwork::script.showError = "no"; }},
      {"killed", [&] { restart(); }},
      {"another language", [&] { playInAnotherLanguage(); }},
      {"another password", [&] { changePasswordElsewhere(); }},
      {"in a clan", [&] { meetInClan(); }},
      {"in a clan", [&] { meetInClan(); }},
      {"tournaments are full",
       [&] {
         server.command(Json::object({{"do", "fill_tournaments"}}));
       }},
      {"an hour", [&] { pass(3600); }},
  };
  const auto& [name, begin] = hands.anyOf(all);
  // Noted before it begins, so that the history names it even if it fails at once. The path is
  // added to each entry, also where the mishap has no use for it.
  done.push_back(std::string("-- ") + name + " " + path);
  begin();
}

// On a tablet, which ends the session of this phone.
void RestlessPlayer::changePasswordElsewhere() {
  PlayerClient tablet(server.settings());
  const auto change = [&](const std::string& old, const std::string& fresh) {
    tablet.post("/player/profile/edit", {{"username", accountName()},
                                         {"current_password", old},
                                         {"new_password", fresh},
                                         {"confirm_new_password", fresh}});
  };
  // The tablet borrows the phone's token for the first change, then signs in for one of its own.
  tablet.accessToken = Network::accessToken();
  change("", "secret7");
  const Json there = tablet.post("/player/login", {{"username", accountName()}, {"password", "secret7"}});
  tablet.accessToken = there["data"]["access_token"].toText("");
  change("secret7", "secret8");
  // The password ends as secret7 again, so the login above also works when this mishap comes a
  // second time.
  change("secret8", "secret7");
}

// The player is one of them, or leads a clan that plays.
void RestlessPlayer::meetInClan() {
  const char* const roles[] = {"MEMBER", "ADMIN", "OWNER"};
  const int64_t theirs = company.leader().post("/clan/load")["data"]["clan"]["id"].toInt64(0);
  if (theirs && hands.oneIn(2)) return server.joinClan(id, theirs, hands.anyOf(roles));
  // A player without a clan only gets one this time; a game can follow at the next meeting.
  if (!clan()) return void(server.readyClan(id));
  try {  // as far as a game is on
    if (hands.oneIn(2)) server.findOpponent(clan());
    for (int round = 0; round < 3; ++round) server.memberPlays(clan(), {.other = hands.oneIn(2)});
    // Gives -1, 0 or 1. The cast comes first because an unsigned 0 - 1 would wrap around.
    if (hands.oneIn(2)) server.endClanGame(clan(), static_cast<int>(hands.below(3)) - 1);
  } catch (const std::runtime_error&) {
  }
}

void RestlessPlayer::playInAnotherLanguage() {
  const char* const languages[] = {"ar", "fa", "en"};
  const std::string language = hands.anyOf(languages);
  // Only the language differs from the server's settings. The new file has to be in place before
  // the restart.
  settings = home / (language + ".json");
  Settings::save(settings, Json::parse(Files::read(server.settings()).value())->set("language", language));
  restart();
}

void RestlessPlayer::endTrouble() {
  server.refuse("");
  server.loseReply("");
  AdNetwork::script = {};
  // Sets the flag and looks at its former value, so the connection is restored and noted only
  // after a loss.
  if (std::exchange(connected_, true)) return;
  done.push_back("-- connected");
  server.connection(true);
}

}  // namespace velmora
