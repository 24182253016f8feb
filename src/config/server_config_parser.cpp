/*
 * Copies the server's configuration from JSON into the global variables of ServerFlags,
 * AppConstants and MarketLinks. ParseConfigServerFlags walks through the blocks, and take hands
 * each value that is present to the convert overload for its variable's type. A key that is absent
 * leaves its variable as it was, so defaults and earlier replies stay in force. A block or list of
 * the wrong kind throws JsonError. Values are applied as they are read, so what came before an
 * exception has already taken effect.
 */
#include "config/server_config_parser.h"

#include <algorithm>

#include "config/app_constants.h"
#include "config/market_links.h"
#include "config/server_flags.h"

namespace velmora::ServerConfigParser {

namespace {

using namespace ServerFlags;

// The type of the target picks the overload, so changing a variable's type in ServerFlags also
// changes how its JSON value is read.
void convert(const Json& value, bool& to) { to = value.toBool(); }
void convert(const Json& value, int& to) { to = value.toInt(); }
void convert(const Json& value, int64_t& to) { to = value.toInt64(); }
void convert(const Json& value, std::string& to) { to = value.toText(); }

// By its name or number.
template <class Mode>
void convertMode(const Json& value, Mode& to, std::initializer_list<std::string_view> names) {
  // A listed name gives its position: "ALL_ROUNDS_AFTER_SET_CATEGORY" is third and becomes 2.
  // Other values are read as the number itself. The names must therefore stand in the order of the
  // enum's values, counted from 0.
  const auto name = std::ranges::find(names, value.toText());
  to = static_cast<Mode>(name == names.end() ? value.toInt() : name - names.begin());
}

void convert(const Json& value, CategoryInterstitialMode& to) {
  convertMode(value, to, {"INACTIVE", "FIRST_ROUND_AFTER_SET_CATEGORY", "ALL_ROUNDS_AFTER_SET_CATEGORY"});
}
void convert(const Json& value, TournamentInterstitialMode& to) {
  convertMode(value, to, {"INACTIVE", "ACTIVE"});
}

void convert(const Json& value, TournamentAward& to) {
  // Filled by position, so the order here has to match the members of TournamentAward. An award
  // without a title gets an empty one.
  to = {value["reward_id"].toInt(), value["coins"].toInt(), value["experience"].toInt(),
        value["title"].toText("")};
}

template <class Item>
void convert(const Json& value, std::vector<Item>& to) {
  // A list is replaced as a whole, never merged with the old one.
  if (!value.isArray()) throw JsonError("not a list");
  // Built aside and moved in at the end, so an item that throws leaves the old list complete.
  std::vector<Item> items(value.size());
  for (size_t i = 0; i < items.size(); ++i) convert(value[i], items[i]);
  to = std::move(items);
}

template <class Value>
void take(const Json& block, const char* key, Value& to) {
  // The test for an empty value is what makes each key optional; without it a missing key would be
  // converted and overwrite the default.
  if (const Json& value = block[key]; !value.empty()) convert(value, to);
}

// A block that is missing reads as one without keys.
const Json& blockOf(const Json& config, const char* key) {
  const Json& block = config[key];
  // Text or a list in the place of a block is refused here; otherwise its keys might pass for
  // missing ones and the mistake would go unnoticed.
  if (!block.empty() && !block.isObject()) throw JsonError(std::string(key) + " is not an object");
  return block;
}

void parseLuckySpin(const Json& spin) {
  take(spin, "lucky_spin_in_free_coin_scene", luckySpinInFreeCoinScene);
  take(spin, "lucky_spin_in_main_scene", luckySpinInMainScene);
  take(spin, "has_free_lucky_spin", hasFreeLuckySpin);
  take(spin, "video_ad_in_free_coin_scene", videoAdInFreeCoinScene);
}

void ParseRecordFlags(const Json& record) {
  take(record, "max_reward_hearts", maxHearts);
  take(record, "show_user_avatar_in_rank_list", showUserAvatarInRankList);
  take(record, "winners_count", recordWinnersCount);
  take(record, "heart_revive_duration", heartReviveDuration);
  take(record, "survive_time", recordSurviveTime);
  take(record, "heart_reload_limit", heartReloadLimit);
  take(record, "send_reload_heart_requests", sendReloadHeartRequests);
  take(record, "min_level", recordMinLevel);
  // Once this is not zero, a reload of the settings no longer puts its 12-hour default here.
  take(record, "finished_at", recordFinishedAt);
}

void ParseClanFlags(const Json& clan) {
  take(clan, "daily_donation_limit", clanDailyDonationLimit);
  // The donation rule is a block within the clan's; if it is missing, both of its values stay.
  const Json& donation = blockOf(clan, "donation_xp_rule");
  take(donation, "base_xp", donationBaseXp);
  take(donation, "base_amount", donationBaseAmount);
  take(clan, "required_level", clanRequiredLevel);
  take(clan, "min_size_for_war", clanMinSizeForWar);
  take(clan, "creation_cost", clanCreationCost);
  take(clan, "war_play_period", clanWarPlayPeriod);
  take(clan, "war_entrance_coefficient", clanWarEntranceCoefficient);
  take(clan, "clan_game_limit", clanGameLimit);
  take(clan, "has_friend_invitation", clanHasFriendInvitation);
  take(clan, "max_size", clanMaxSize);
  take(clan, "is_active", clanActive);
  take(clan, "clan_round_count", clanRoundCount);
}

void ParseAdsFlags(const Json& ads) {
  take(ads, "pvp_interstitial_mode", pvpInterstitialMode);
  take(ads, "tournament_interstitial_mode", tournamentInterstitialMode);
}

void parseTournament(const Json& tournament) {
  // Leaves before the awards below, so a configuration without a tournament keeps the present
  // ones.
  if (tournament.empty()) return;
  take(tournament, "size", tournamentSize);
  take(tournament, "total_time", tournamentTotalTime);
  take(tournament, "first_rank_coins", tournamentFirstRankCoins);
  take(tournament, "second_rank_coins", tournamentSecondRankCoins);
  take(tournament, "third_rank_coins", tournamentThirdRankCoins);
  take(tournament, "stars", tournamentStars);
  take(tournament, "remaining_advertise_times", tournamentRemainingAdTimes);
  take(tournament, "next_advertise_at", tournamentNextAdAt);
  // A tournament without awards gets these three: the first rank has reward 5, 60 coins and 20
  // experience. They are set before the take below, which then finds nothing and leaves them. The
  // titles are fetched now, so they are in the language of this moment.
  if (tournament["awards"].empty())
    tournamentAwards = {{5, 60, 20, Localization::GetText("Tournament_Rank1")},
                        {6, 45, 16, Localization::GetText("Tournament_Rank2")},
                        {7, 30, 12, Localization::GetText("Tournament_Rank3")}};
  take(tournament, "awards", tournamentAwards);
}

// The prices stand in the order of the hint types, the first one being for freezeTime.
void parseHints(const Json& hints) {
  if (hints.empty()) return;
  if (!hints.isArray()) throw JsonError("hint is not a list");
  std::vector<int> prices;
  // All the prices are read before any is stored, so a bad entry can't leave the table half
  // changed.
  for (const Json& hint : hints.items()) prices.push_back(hint["price"].toInt());
  // Entry 0 goes to HintType 1, entry 1 to HintType 2. Assigning replaces the defaults, which
  // SetDefaultHintPrices only inserts. With a list shorter than the table, the remaining types
  // keep their price there, while hintPrices becomes as short as the list.
  for (size_t i = 0; i < prices.size(); ++i)
    AppConstants::hintPriceTable[static_cast<HintType>(i + 1)] = prices[i];
  hintPrices = std::move(prices);
}

// These keys stand at the top level of the configuration, not in a block of their own, so the
// caller passes the whole of it.
void ParseGameInfoFlags(const Json& config) {
  take(config, "max_won_xp", maxWonXp);
  take(config, "max_tie_xp", maxTieXp);
  take(config, "max_lost_xp", maxLostXp);
  take(config, "won_coins", wonCoins);
  take(config, "lost_coins", lostCoins);
  take(config, "tie_coins", tieCoins);
  take(config, "giveup_coins", giveupCoins);
}

void ParseCommunityFlags(const Json& community) {
  take(community, "community_notif_date_time", communityNotifDateTime);
  take(community, "community_url", communityUrl);
}

}  // namespace

void ParseConfigServerFlags(const Json& config) {
  // An empty configuration changes nothing, while one that is a list or a text throws.
  if (config.empty()) return;
  if (!config.isObject()) throw JsonError("the configuration is not an object");

  take(config, "have_invite_to_clan", haveInviteToClan);
  take(config, "question_factory_in_free_coin", questionFactoryInFreeCoin);
  take(config, "free_coin_sense_invitation_section", freeCoinReferralSection);
  take(config, "can_have_free_coin", canHaveFreeCoin);
  take(config, "has_vsfriends", hasVsFriends);
  take(config, "high_security", highSecurity);
  parseLuckySpin(blockOf(config, "lucky_spin"));
  // A value from here outlasts a reload, as readSettings fills the landing address only while it
  // is empty.
  take(blockOf(config, "orbetta"), "hq_landing_url", hqLandingUrl);
  take(config, "ad_reward", adRewardCoins);
  take(config, "extra_game_type", extraGameType);
  take(config, "review_question_reward", reviewQuestionRewardCoins);
  take(config, "submit_question_reward", submitQuestionRewardCoins);
  take(config, "email_verification_reward", emailVerificationRewardCoins);
  take(config, "bug_report_button_enabled", bugReportButtonEnabled);
  take(config, "inviteReward", inviteRewardCoins);
  ParseRecordFlags(blockOf(config, "record"));
  // The required level is read here and the rest of the same block by parseTournament below;
  // neither depends on the other.
  take(blockOf(config, "tournament"), "required_level", tournamentRequiredLevel);
  ParseClanFlags(blockOf(config, "clan"));
  ParseAdsFlags(blockOf(config, "ads"));
  parseTournament(blockOf(config, "tournament"));
  take(config, "game_match_animation_duration", gameMatchAnimationDuration);
  take(blockOf(config, "currency_info"), "currency_code", currencyCode);
  take(blockOf(config, "currency_info"), "currency_symbol", currencySymbol);
  take(config, "show_emtiaaz_payment", showEmtiaazPayment);
  take(config, "show_kipo_payment", showKipoPayment);
  take(config, "have_frod_timer", haveFrodTimer);
  // Replaces the link that SetMarket chose, and a later call of SetMarket would replace it in
  // turn. ShareLink is not affected.
  take(config, "download_link", MarketLinks::DownloadLink);
  take(config, "new_login_scene_enabled", newLoginSceneEnabled);
  // SetPathsForLanguage writes the same host without looking at what is there, so the later of the
  // two wins. The port is different: readSettings keeps one that isn't zero.
  take(blockOf(config, "new_mqtt_domain"), "domain_url", AppConstants::mqttHost);
  take(blockOf(config, "new_mqtt_domain"), "domain_port", AppConstants::mqttPort);
  // Passed on without blockOf, because the hints are a list and blockOf accepts only objects.
  parseHints(config["hint"]);
  take(config, "can_show_submit_phone_number_popup", canShowSubmitPhoneNumberPopup);
  take(config, "show_submit_phone_number_period", submitPhoneNumberPopupPeriod);
  take(config, "unlimited_game_new_design_enabled", unlimitedGameNewDesignEnabled);
  const Json& zones = blockOf(config, "tapsell_zone_config");
  take(zones, "tapsell_banners_enabled", tapsellBannersEnabled);
  take(zones, "tapsell_questionscene_enabled", tapsellQuestionSceneEnabled);
  take(zones, "tapsell_gamescene_enabled", tapsellGameSceneEnabled);
  take(config, "show_report_username_popup", showReportUsernamePopup);
  ParseGameInfoFlags(config);
  ParseCommunityFlags(blockOf(config, "community_notif"));
}

}  // namespace velmora::ServerConfigParser
