/*
 * Brings up screens that need a special state first: an offered update, another store edition, a
 * reminder, an advert, a sale or a second device. The methods set that state through the server,
 * the preferences, the clocks or AppConstants, move on with press and open, and hand what appears
 * to look under a name. Codes for a phone number come from the server's latest letter. The update
 * offer, the market and the sales are put back before their method ends, because later starts
 * would meet them too.
 */
#include "app/login_page.h"
#include "app/match_player.h"
#include "config/app_constants.h"
#include "core/utils.h"
#include "engine/preferences.h"
#include "platform/device.h"
#include "support/every_screen/every_screen.h"

// What most players see only now and then.
namespace velmora {
namespace {

constexpr int kDay = 24 * 3600;
constexpr auto kPhone = "05512345678";

// The last word of the latest text message.
std::string codeIn(const std::string& message) {
  // Line ends after the text are skipped first, then the last space is sought: "Your code 1234\n"
  // gives end 14 and begin 10, so "1234". Without a space rfind returns npos, begin wraps to 0 and
  // the whole text is taken.
  const size_t end = message.find_last_not_of('\n') + 1, begin = message.rfind(' ', end - 1) + 1;
  return message.substr(begin, end - begin);
}

}  // namespace

void EveryScreen::updates() {
  server.offerUpdate(false);
  startUntil("Not_Now");
  look("update");
  server.offerUpdate(true);
  startUntil("Download");
  look("update_demanded");
  // Sent as a raw command because offerUpdate can't withdraw an offer: it sets new_update to true
  // whatever its argument is.
  server.command(Json::object({{"do", "set"}, {"new_update", false}}));

  AppConstants::market = StoreMarket::Bazaar;
  const auto none = std::exchange(Device::isInstalled, [](auto&) { return true; });
  startUntil("Another_App_Error");
  look("other_edition");
  Device::isInstalled = none;
  AppConstants::market = StoreMarket::GooglePlay;
  home();
}

void EveryScreen::contacts() {
  Preferences::setInt("timeOnFirstEnterance", 1);  // long ago
  startUntil("Later");
  look("phone_reminder");
  open("OK", "account_from_reminder");
  player.type("Email", "salma@example.com");
  open("Save Email", "account_letter_sent");
  press("OK");
  player.scrollTo("Phone");
  player.type("Phone", kPhone);
  open("Send Number", "account_code");
  player.step(61);
  look("account_code_again");
  // The field that took the number now takes the code.
  player.type("Phone", codeIn(server.lastLetter()));
  open("Send Code", "account_phone_prize");
  press("OK");
  look("account_phone_confirmed");
  leave();
}

void EveryScreen::advert() {
  server.adverts(true);
  home();
  MatchPlayer match(player);
  AppConstants::directRandomGameButton = true;
  player.tap("New Game");
  player.see("Board");
  match.openRound();
  AppConstants::directRandomGameButton = false;
  match.turnCard();
  for (int i = 0; i < 3; ++i) {
    match.answer(true);
    match.goOn();
  }
  player.see("AdCard");
  look("advert_between_rounds");
  player.step(5);
  press("Close");
  leave();
}

void EveryScreen::calendar() {
  // Eight days are more than a week, so a week has ended meanwhile, whatever day the run begins
  // on.
  pass(8 * kDay);
  home();
  look("main_days_later");
  press("Record");
  press("Record Ranking");
  open("This_Week", "record_ranking_winners");
  leave();
  press("Home");
  server.sales(true);
  // Goes on to the next day whose number since 1970 divides by three. Day 19676 leaves 2, so one
  // day passes; a day that leaves 0 waits three full days, not none.
  pass(static_cast<double>(3 - Clock::unixSeconds() / kDay % 3) * kDay);  // every third day
  home();
  open("Shop", "shop_sale");
  open("Second Tab", "shop_avatars_sale");
  press("Cheaper");
  player.drag({540, 1600}, {540, 900});  // the first ones are free
  look("shop_parts_sale");
  leave();
  press("Home");
  server.sales(false);
}

void EveryScreen::anotherPhone() {
  // The game is closed before the data folder changes, so that one run doesn't work on two
  // folders. Phone::open then starts it; the open used elsewhere here takes a button and a name.
  close();
  Files::setHome(newPhone_.path());
  Phone::open();
  player.see("Have_Account");
  press("Have_Account");
  Stage::get().find<LoginSceneController>()->OnLoginByPhoneClick();  // its button is hidden in this edition
  look("sign_in_by_phone");
  // The same number that contacts() confirms for the account.
  player.type("Phone Field", kPhone);
  open("Submit Button", "sign_in_code");
  player.step(61);
  look("sign_in_code_again");
  player.type("Code Field", codeIn(server.lastLetter()));
  player.tap("Submit Button");
  seeMainScreen();
  look("main_on_another_phone");
}

}  // namespace velmora
