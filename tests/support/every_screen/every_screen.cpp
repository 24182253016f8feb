/*
 * Drives the walk and keeps it going when a part fails. walk() runs start() unguarded and then
 * hands each further part to part(), which checks that it ended on the main screen. The parts show
 * their screens through look() and its relatives, which all end in lookNow(), where the name is
 * remembered for failure messages and the screen is counted.
 */
#include "support/every_screen/every_screen.h"

#include <utility>

#include "config/app_constants.h"
#include "platform/links.h"

namespace velmora {

// Links::opener is shared by the whole program, so it is swapped for one that opens nothing and
// reports success, and the destructor puts the old one back.
EveryScreen::EveryScreen(const std::string& language)
    : Customer(language),
      language_(language),
      opener_(std::exchange(Links::opener, [](const std::string&) { return true; })) {}

EveryScreen::~EveryScreen() { Links::opener = opener_; }

void EveryScreen::walk(Seen seen) {
  seen_ = std::move(seen);
  server.opponents(false);
  waitForNews();
  start();  // without it there is nothing to see
  // The order matters: match() plays against wide_, whom withoutClan() creates, and conversation()
  // opens the game with Layla that was accepted in meetPeople().
  for (auto each : {&EveryScreen::newcomer,     &EveryScreen::withoutClan,  &EveryScreen::meetPeople,
                    &EveryScreen::mainScreen,   &EveryScreen::newGame,      &EveryScreen::match,
                    &EveryScreen::conversation, &EveryScreen::tournament,   &EveryScreen::record,
                    &EveryScreen::friends,      &EveryScreen::clan,         &EveryScreen::clanGame,
                    &EveryScreen::rankings,     &EveryScreen::ownQuestions, &EveryScreen::freeCoins,
                    &EveryScreen::shop,         &EveryScreen::profile,      &EveryScreen::settings_,
                    &EveryScreen::rewards,      &EveryScreen::updates,      &EveryScreen::contacts,
                    &EveryScreen::advert,       &EveryScreen::calendar,     &EveryScreen::anotherPhone})
    part(each);
}

void EveryScreen::part(void (EveryScreen::*walked)()) {
  try {
    (this->*walked)();
    // The "New Game" button is the sign of the main screen, where the next part must begin.
    if (player.sees("New Game")) return;
    ADD_FAILURE() << "no way back to the main screen after '" << last_ << "'";
  } catch (const std::exception& error) {
    ADD_FAILURE() << "after '" << last_ << "': " << error.what();
  }
  // Goes straight to seen_, so the picture of the failure neither raises count_ nor replaces
  // last_.
  seen_("stuck_after_" + last_);
  home();
}

void EveryScreen::look(const std::string& name) {
  player.settle();
  lookNow(name);
  player.step(0.6);  // nobody taps what has just come up
}

void EveryScreen::lookNow(const std::string& name) {
  // Set before seen_ is called, so that an exception from there is reported under this screen's
  // name.
  last_ = name;
  ++count_;
  seen_(name);
}

void EveryScreen::open(const std::string& button, const std::string& name) {
  press(button);
  look(name);
}

void EveryScreen::glance(const std::string& button, const std::string& name) {
  open(button, name);
  leave();
}

void EveryScreen::home() {
  restart();
  if (player.sees("Events Popup")) leave();
  getOnline();
}

void EveryScreen::startUntil(std::string_view what) {
  close();
  Phone::open();
  player.see(what);
}

}  // namespace velmora
