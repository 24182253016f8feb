#include "restless_player.h"

#include <cstdlib>

#include "platform/ads.h"
#include "platform/system_window.h"
#include "records.h"
#include "ui/app_link.h"
#include "ui/deep_link_manager.h"
#include "ui/loading.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

RestlessPlayer::~RestlessPlayer() {
  Links::opener = opener;
  AdNetwork::script = {};
}

int RestlessPlayer::rounds(int usual) {
  const char* given = std::getenv("RESTLESS_ROUNDS");
  return given ? std::atoi(given) : usual;
}

void RestlessPlayer::begin(int level, const std::function<void()>& prepare) {
  signUp();
  id = me().id;
  company.meet(server);
  prepare();
  if (level > 1) arrive(level);
  server.answerAfter(0.01);
}

void RestlessPlayer::arrive(int level) {
  id = me().id;
  server.setPlayer(id, "level", level);
  server.setPlayer(id, "coins", 5000);
  TutorialProgressFile::SetAll(true);
  restart();
  goHome();  // a request of the start may still get lost
}

// Mostly the player waits for the main screen, or for the way in.
void RestlessPlayer::restart() {
  close();
  open();
  if (hands.oneIn(3)) return;
  const auto isThere = [&] {
    return !isStarting() || isSignedOut() || player.sees("Retry") || player.sees("OK");
  };
  player.stepUntil(isThere, "the end of the loading");
}

// ---- Before the screen

void RestlessPlayer::act() {
  if (hands.oneIn(40)) {
    done.push_back("absence");
    leaveFor(hands.oneIn(3) ? 95 : 5);  // the longer one begins anew, whatever is under way
  } else if (hands.oneIn(60)) {
    followLink();
  } else if (hands.oneIn(60)) {
    done.push_back("shake");
    Input::key(Key::Shake);
  } else {
    done.push_back(hands.touch(server.lastLetter()));
  }
  if (hands.oneIn(10)) done.push_back("-- others: " + company.act(id, clan()));
  const double pauses[] = {0, 0, 0.05, 0.3, 2};
  player.step(hands.anyOf(pauses));
}

void RestlessPlayer::followLink() {
  static const std::string links[] = {
      "ui!clan",  "ui!friends",  "ui!shop",    "ui!record",   "ui!newgame",          "ui!freecoins",
      "ui!wheel", "ui!settings", "ui!nowhere", "web!nowhere", "voucherscene!WELCOME"};
  const std::string& link = hands.anyOf(links);
  done.push_back("link to " + link);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?" + link);
}

// For whoever wants to know what has gone wrong; the screen is kept as a picture.
std::string RestlessPlayer::history() {
  picture("restless/" + std::to_string(GTEST_FLAG_GET(random_seed)) + "_" + std::to_string(done.size()));
  std::string all =
      "on " + SceneNavigator::GetCurrentStateName() + " after " + std::to_string(done.size()) + " actions:\n";
  for (size_t i = done.size() - std::min<size_t>(done.size(), 40); i < done.size(); ++i)
    all += done[i] + "\n";
  return all;
}

void RestlessPlayer::rush(bool withTrouble) {
  if (withTrouble) trouble();
  constexpr size_t kActions = 25;
  const size_t end = hands.below(kActions);
  for (size_t i = 0; i < kActions; ++i) {
    if (i == end) endTrouble();
    act();
    const auto errors = player.errors();
    ASSERT_TRUE(errors.empty()) << errors[0] << "\nafter\n" << history();
  }
  player.settle();
  player.step(0.5);
  if (Stage::get().find<SystemWindow>()) return;  // an advert, for instance, takes its time
  ASSERT_NO_THROW(player.stepUntil([] { return !Loading::IsActive(); }, "a reply", 10)) << history();
  if (RestlessHands::within().empty())
    player.tapAt({540, 960});  // what explains a first step goes at any touch
  player.settle();
  if (RestlessHands::within().empty()) {  // a clock has just run out, and its result is on the way
    player.step(2);
    player.settle();
  }
  ASSERT_FALSE(RestlessHands::within().empty() && !isStarting()) << history();
}

// ---- The way there and back

bool RestlessPlayer::offers(const char* what) const {
  const Node* shown = player.look(what);
  return shown && std::ranges::any_of(RestlessHands::within(),
                                      [&](const Node* button) { return shown->within(*button); });
}

bool RestlessPlayer::follow(const Way& way) {
  bool pressed = false;
  for (const char* what : way) {
    player.step(0.5);  // looks first
    try {
      if (!offers(what)) player.scrollTo(what);
    } catch (const std::runtime_error&) {  // it is nowhere
    }
    pressed = offers(what);
    if (pressed) press(what);
  }
  return pressed;
}

bool RestlessPlayer::isHome() const {
  return !isStarting() && SceneNavigator::IsAtMainScreen() && !Loading::IsActive() &&
         !Stage::get().find<SystemWindow>();
}

void RestlessPlayer::goHome() {
  for (int tries = 0; tries < 200; ++tries) {
    player.settle();
    if (isHome()) return me().id == id ? void() : arrive();
    if (isSignedOut())
      signIn();
    else if (tries % 3 < 2)
      player.back();
    else
      done.push_back("home by " + hands.touch(""));
    player.step(tries % 10 == 9 ? 10 : 0.3);
  }
  FAIL() << "there is no way home " << history();
}

// With the account that was given up last, or as somebody new.
void RestlessPlayer::signIn() {
  done.push_back("signs in");
  follow({"Have_Account"});
  if (!player.sees("Username Field")) return;
  player.type("Username Field", accountName());
  player.type("Password Field", "secret7");
  press("Login Button");
  player.step(1);
  if (!player.sees("Username Field")) return;
  for (int page = 0; page < 2; ++page) {
    player.back();
    player.settle();
  }
  follow({"Play_As_Guest"});
}

// ---- What is known

void RestlessPlayer::checkRecords() {
  restart();
  ASSERT_NO_FATAL_FAILURE(goHome());
  ASSERT_NO_FATAL_FAILURE(rush(false));
  ASSERT_NO_FATAL_FAILURE(goHome());
  server.opponents(false);  // nothing more happens
  pass(1);                  // but the end of a tournament that all have played
  player.step(0.6);         // from then on the main screen listens
  getOnline();
  const auto clanRecords = [] {
    return CurrentGameHolder::CurrentClan ? recordsOf(*CurrentGameHolder::CurrentClan) : "";
  };
  const std::string mine = recordsOf(me()), clans = clanRecords();
  appLink.loadPlayer();
  ClanModel::CatchUp();
  player.settle();
  EXPECT_EQ(recordsOf(me()), mine) << history();
  EXPECT_EQ(clanRecords(), clans) << history();
}

}  // namespace velmora
