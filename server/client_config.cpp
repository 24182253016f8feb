/*
 * Puts together the JSON that tells a client the game's rules and what is switched on. The general
 * part depends on nothing but the constants and the broker's address; small helpers build its
 * nested sections. For one player, configOf starts from world.config and sets on top what follows
 * from the player, the switches and the current offer. An amount that is equal for everyone
 * belongs in the general part, one that reads the player or changes while the server runs in
 * configOf.
 */
#include "server/client_config.h"

#include "core/prices.h"
#include "server/accounts/contacts.h"
#include "server/rewards.h"
#include "server/shop/goods.h"
#include "server/shop/lucky_wheel.h"
#include "server/tournaments/tournament_view.h"

namespace velmora::server {

namespace {

// Only what holds for everyone. Whether a free turn is left differs between players, so configOf
// adds that key to this section.
Json luckySpin() {
  return Json::object({{"lucky_spin_in_free_coin_scene", true},
                       {"lucky_spin_in_main_scene", true},
                       {"video_ad_in_free_coin_scene", true}});
}

// Hearts are limited by kMaxHearts, and kHeartSeconds is 5400, so one takes an hour and a half.
Json record() {
  return Json::object({{"max_reward_hearts", kMaxHearts},
                       {"winners_count", kRecordWinners},
                       {"heart_revive_duration", kHeartSeconds},
                       {"survive_time", 5000},
                       {"heart_reload_limit", 10},
                       {"send_reload_heart_requests", true},
                       {"min_level", kRecordLevel}});
}

// The donation rule is a pair: kDonationXp for each kDonationStep coins, which is 10 experience
// for 50 coins. Both numbers have to change together if the rate is to stay the same.
Json clan() {
  return Json::object(
      {{"is_active", true},
       {"required_level", kClanLevel},
       {"creation_cost", kClanCost},
       {"max_size", kClanPlaces},
       {"has_friend_invitation", true},
       {"daily_donation_limit", kDailyDonations},
       {"donation_xp_rule", Json::object({{"base_amount", kDonationStep}, {"base_xp", kDonationXp}})},
       {"min_size_for_war", kClanGameMembers},
       {"war_entrance_coefficient", kClanGameEntry},
       {"war_play_period", kClanGameSeconds},
       {"clan_game_limit", kClanRoundsEach},
       {"clan_round_count", kClanGameRounds}});
}

// One object for each price, in the order of kHintPrices, so a price added there reaches the
// client without a change here.
Json hints() {
  Json prices = Json::array();
  for (int price : kHintPrices) prices.add(Json::object({{"price", price}}));
  return prices;
}

// At most once in a match, and after each game of a tournament. Whoever is new learns the game first.
Json adverts(const World& world, const Player& player) {
  // At level 1 the switch makes no difference; from level 2 on it alone decides.
  const bool on = world.switches.adverts && player.level > 1;
  return Json::object({{"pvp_interstitial_mode", on ? "FIRST_ROUND_AFTER_SET_CATEGORY" : "INACTIVE"},
                       {"tournament_interstitial_mode", on ? "ACTIVE" : "INACTIVE"}});
}

}  // namespace

// The coins for a won, tied, lost or given up match go out as text, while other amounts such as
// ad_reward are numbers. Keep the type of a key when its value changes, since a client reads it by
// that type.
Json clientConfig(const std::string& brokerHost, int brokerPort) {
  return Json::object(
      {{"have_invite_to_clan", true},
       {"question_factory_in_free_coin", 1},
       {"can_have_free_coin", true},
       {"has_vsfriends", true},
       {"lucky_spin", luckySpin()},
       {"ad_reward", kAdReward},
       {"review_question_reward", kReviewReward},
       {"submit_question_reward", kQuestionReward},
       {"bug_report_button_enabled", true},
       {"inviteReward", kInviteReward},
       {"record", record()},
       {"clan", clan()},
       {"game_match_animation_duration", 1000},
       {"new_mqtt_domain", Json::object({{"domain_url", brokerHost}, {"domain_port", brokerPort}})},
       {"hint", hints()},
       {"show_emtiaaz_payment", true},
       {"show_kipo_payment", true},
       {"have_frod_timer", false},
       {"show_submit_phone_number_period", 172800},
       {"unlimited_game_new_design_enabled", false},
       {"tapsell_zone_config", Json::object({{"tapsell_banners_enabled", true},
                                             {"tapsell_questionscene_enabled", true},
                                             {"tapsell_gamescene_enabled", true}})},
       {"show_report_username_popup", true},
       {"max_won_xp", "1-27"},
       {"max_tie_xp", "1-18"},
       {"max_lost_xp", "1-9"},
       {"won_coins", std::to_string(kWonCoins)},
       {"tie_coins", std::to_string(kTiedCoins)},
       {"lost_coins", std::to_string(kLostCoins)},
       {"giveup_coins", "0"},
       {"game", Json::object({{"GAME_LIMIT", kGameLimit},
                              {"GAME_COST", kGameCost},
                              {"GAME_UNLIMITED_COST", kUnlimitedCost},
                              {"GAME_UNLIMITED_DURATION", 86400},
                              {"expiration_threshold", 43200}})}});
}

// Expects world.config to hold the general part already, with its lucky_spin section, which is
// extended further down.
Json configOf(World& world, const Player& player) {
  Json config = world.config;
  config.set("ads", adverts(world, player));
  // Asked for once, so that the percentage and the end belong to the same offer.
  const UnlimitedOffer offer = unlimitedOffer(world);
  config.set("unlimited_game_offer_percentage", offer.percentOff);
  config.set("unlimited_game_offer_expires_at", offer.endsAt);
  // The code is the same for all, but the symbol follows the edition: AED for English, the Arabic
  // word for the other two.
  config.set("currency_info", Json::object({{"currency_code", kCurrencyCode},
                                            {"currency_symbol", kCurrency.in(player.edition)}}));
  config.set("email_verification_reward", emailReward(world, player));
  // Starts from the general section and adds one key. A new object with that key alone would drop
  // the three entries from luckySpin.
  config.set("lucky_spin", Json(config["lucky_spin"]).set("has_free_lucky_spin", mayTurnForFree(player)));
  config.set("tournament", tournamentConfig(player));
  // Only for those who have no inviter on record.
  config.set("free_coin_sense_invitation_section", !player.invitedBy);
  return config.set("can_show_submit_phone_number_popup", player.phone.empty());
}

}  // namespace velmora::server
