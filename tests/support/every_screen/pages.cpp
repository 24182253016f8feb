/*
 * Visits the pages that need no opponent: the main screen's popups, the player's own questions,
 * free coins, the shop, the profile, the settings and the rewards. Most are reached by their
 * buttons, but a shake, a link and a direct call stand in where a button would not do. Chance and
 * the kind of store are fixed beforehand, so that a screen comes up whenever it is wanted. Each
 * part closes what it opened or starts the game anew with home().
 */
#include "app/rate_us.h"
#include "config/app_constants.h"
#include "engine/controls/input.h"
#include "engine/preferences.h"
#include "features/profile/select_avatar.h"
#include "support/every_screen/every_screen.h"
#include "ui/deep_link_manager.h"

namespace velmora {

void EveryScreen::mainScreen() {
  look("main");
  Input::key(Key::Shake);
  player.step(0.5);
  look("shake");
  leave();
  player.scrollTo("Special Event");
  glance("Special Event", "special_event");
  player.scrollTo("Quiz Pass");
  glance("Quiz Pass", "quiz_pass");
  // Nothing is open any more, so going back from the main screen asks whether to leave the game;
  // the second leave() closes that question.
  leave();
  look("exit");
  leave();
}

void EveryScreen::ownQuestions() {
  press("Settings");
  open("Question Factory", "question_rules");
  press("Agree");
  open("Confirm Rules", "question_factory");
  open("Write Question", "question_categories");
  open("Category", "question_form");
  glance("Change Category", "question_category_change");
  player.type("Question Text",
              language_ == "en" ? "Which planet is the largest of all?" : "ما أكبر كواكب المجموعة؟");
  const char* fields[] = {"Right Answer", "Wrong Answer 1", "Wrong Answer 2", "Wrong Answer 3"};
  // The last letter of the field's name keeps the wide answers apart: "Right Answer" ends in r,
  // the wrong ones in 1, 2 and 3.
  for (const char* field : fields)
    player.type(field, std::string("WWWWWWWWWWWWWWW ") + std::string(field).back());
  look("question_written");
  open("Send Question", "question_sent");
  press("OK");
  leave();
  leave();
  open("Review Questions", "question_review_categories");
  open("All_Cats", "question_review");
  player.tap("Choice 2");
  player.see("Decline");
  look("question_review_verdict");
  glance("Decline", "question_review_reasons");
  leave();
  leave();
  open("My Questions", "own_questions");
  open("Own Question", "own_question_preview");
  leave();
  open("Accepted", "own_questions_accepted");
  leave();
  leave();
  leave();
}

void EveryScreen::freeCoins() {
  open("Free Coins", "free_coins");
  glance("Friend's Code", "friends_code");
  glance("Invite Friends", "invitation");
  player.tap("Watch Video");
  player.see("AdCard");
  look("advert");
  // Closed before its end, which is what brings up the message about a skipped advert.
  press("Close");
  look("advert_skipped");
  press("OK");
  leave();
  // Fixed before the spin, so that the prize is the same in every walk.
  server.wheelStopsAt(4);
  open("Lucky Wheel", "lucky_wheel");
  player.tap("Spin");
  player.see("Lucky Wheel Prize");
  player.step(2);
  look("lucky_wheel_prize");
  press("Take Prize");
  leave();
}

void EveryScreen::shop() {
  open("Shop", "shop");
  player.tap("Shop Card");
  player.see("Pay");
  look("shop_payment");
  press("Cancel Payment");
  press("OK");
  // The same card asks how to pay only in the direct market. Google Play is set again right after,
  // before the rest of the shop is shown.
  AppConstants::market = StoreMarket::Direct;
  player.tap("Shop Card");
  look("shop_ways_to_pay");
  leave();
  AppConstants::market = StoreMarket::GooglePlay;
  player.drag({540, 1500}, {540, 500});
  look("shop_below");
  open("Second Tab", "shop_avatars");
  press("Hair Parts");
  // Takes the first part that isn't worn, since the bill below needs a change to charge for.
  for (auto* part : Stage::get().root().allInChildren<AvatarItemCellScript>(false)) {
    if (part->currentItem->active()) continue;  // the worn one can't be taken
    player.tap(part->node());
    break;
  }
  look("shop_hair");
  press("Take");
  open("Buy", "shop_avatar_bill");
  leave();
  // Going to another tab with a part taken but not bought raises the question that is shown next;
  // "Discard" answers it.
  player.tap("First Tab");
  player.step(1.2);
  look("shop_avatar_left");
  press("Discard");
  press("Home");
}

void EveryScreen::profile() {
  open("Profile", "profile");
  player.scrollTo("Categories");
  look("profile_below");
  open("Against_Friends", "against_friends");
  leave();
}

void EveryScreen::settings_() {
  open("Settings", "settings");
  glance("Account", "account");
  glance("Game Settings", "game_settings");
  glance("Gift Code", "gift_code");
  glance("Report Problem", "report_problem");
  glance("Social Media", "social_media");
  leave();
}

void EveryScreen::rewards() {
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");
  player.settle();
  // One code brings several gifts, and each "OK" leads to the next: games, coins, then a piece for
  // the avatar.
  open("Use Code", "gift_code_games");
  open("OK", "gift_code_coins");
  open("OK", "gift_code_avatar");
  home();
  // Both values are set by hand so that the popup is due now, however the player has played.
  AppConstants::rateUsShouldShow = true;
  AppConstants::rateUsLastShown = 0;
  Stage::get().find<RateUsPopup>()->ShowRateUsPopup();
  look("rating_opinion");
  open("RateUp_ItsGood", "rating_stars");
  open("RateUp_RateIt", "rating_window");
  leave();
}

}  // namespace velmora
