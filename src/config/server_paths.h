/*
 * Holds the paths of the game server's requests as constants, together with two functions for the
 * paths that carry a player id. Callers join a base from AppConstants and one path by plain
 * concatenation, as AssetUpdateManager does with baseUrl and assetUpdate, so each path starts with
 * a slash and ends without one. Nothing here keeps state or sends anything, and the order of the
 * entries has no effect. Which base a group belongs to stands only in the comments, so the
 * compiler can't notice a path joined to the wrong one.
 */
#pragma once
#include <cstdint>
#include <string>

// The game server's requests. An address is one of the bases of AppConstants followed by a path; all of them
// hang under baseUrl unless another one is named.
namespace velmora::ServerPaths {

// `auto` makes these const char*, not std::string: the other side of a `+` has to be a
// std::string, and `==` between two of them compares addresses, not texts.
inline constexpr auto playerLoad = "/player/load";
inline constexpr auto playerLogin = "/player/login";
inline constexpr auto playerRegisterFast = "/player/register/fast";
inline constexpr auto playerTokenRefresh = "/player/token/refresh";
inline constexpr auto playerProfileEdit = "/player/profile/edit";
inline constexpr auto playerPasswordForgot = "/player/password/forgot";
inline constexpr auto playerSearch = "/player/search";
inline constexpr auto playerStatistics = "/player/statistics";
inline constexpr auto playerAchievements = "/player/achievements";
inline constexpr auto playerFriends = "/player/friends";
inline constexpr auto playerNewfriend = "/player/newfriend";
inline constexpr auto playerReject = "/player/reject";
// Words are joined by an underscore here, by hyphens in get-by-country and by nothing in
// newfriend; a path has to keep its exact spelling.
inline constexpr auto playerUnfriendBatch = "/player/unfriend_batch";
inline constexpr auto playerInvitationAccept = "/player/invitation/accept";
inline constexpr auto playerAvatar = "/player/avatar";
inline constexpr auto playerHeartRevive = "/player/heart_revive";
inline constexpr auto playerMessages = "/player/messages";
inline constexpr auto playerMessagesDelete = "/player/messages/delete";
inline constexpr auto playerBlock = "/player/block";
inline constexpr auto playerUnblock = "/player/unblock";
inline constexpr auto playerRankPlayers = "/player/rank/players";
inline constexpr auto playerRankWriters = "/player/rank/writers";
inline constexpr auto playerRankRecord = "/player/rank/record";

inline constexpr auto usersReport = "/users/report";
inline constexpr auto deviceRegister = "/device/register";
inline constexpr auto authGenerateOtp = "/auth/generate_otp";
// The id sits in the middle of the path, so it is built at each call: 42 gives
// "/users/42/phone_number". The id isn't checked, so 0 or a negative one yields a path, too.
inline std::string phoneNumber(int64_t playerId) {
  return "/users/" + std::to_string(playerId) + "/phone_number";
}
// Builds on phoneNumber, so a change there moves this path along: 42 gives
// "/users/42/phone_number/verify".
inline std::string phoneNumberVerify(int64_t playerId) { return phoneNumber(playerId) + "/verify"; }

// recordSubmit and recordSurvive start with "/game/" as well, but hang under recordBaseUrl, not
// under the base of this group.
inline constexpr auto gameRandom = "/game/random";
inline constexpr auto gameInvite = "/game/invite";
inline constexpr auto gameAccept = "/game/accept";
inline constexpr auto gameReject = "/game/reject";
inline constexpr auto gameFetch = "/game/fetch";
inline constexpr auto gameGiveup = "/game/giveup";
inline constexpr auto gameCompleted = "/game/completed";
inline constexpr auto gameSetcategory = "/game/setcategory";
inline constexpr auto questionSubmit = "/question/submit";
inline constexpr auto questionReport = "/question/report";
inline constexpr auto questionCategoryGetByCountry = "/question/category/get-by-country";

// Under factoryBaseUrl.
inline constexpr auto questionFactoryNew = "/question/factory/new";
inline constexpr auto questionFactoryEdit = "/question/factory/edit";
inline constexpr auto questionFactoryPick = "/question/factory/pick";
inline constexpr auto questionFactoryReview = "/question/factory/review";
inline constexpr auto questionFactoryMy = "/question/factory/my";

// The factory group ends above; from here on baseUrl holds again.
inline constexpr auto friendsStats = "/friends/stats";
inline constexpr auto chatsReport = "/chats/report";

inline constexpr auto storeBuyGameUnlimited = "/store/buy/game/unlimited";
inline constexpr auto storeGiftUse = "/store/gift/use";
inline constexpr auto storePackages = "/store/packages";
inline constexpr auto avatarBuy = "/avatar/buy";
inline constexpr auto advertiseCoin = "/advertise/coin";
inline constexpr auto advertiseVideo = "/advertise/video";
inline constexpr auto luckySpin = "/lucky_spin";
// Repeats the text of luckySpin instead of building on it, so a change of that prefix has to be
// made in both.
inline constexpr auto luckySpinPrize = "/lucky_spin/prize";

// Under paymentBaseUrl.
inline constexpr auto paymentsInit = "/payments/init";
inline constexpr auto paymentsVerify = "/payments/verify";
inline constexpr auto paymentsConfigs = "/payments/configs";
inline constexpr auto paymentsGetStore = "/payments/get_store";

// Under baseUrl again, up to the record group.
inline constexpr auto clanNew = "/clan/new";
inline constexpr auto clanLoad = "/clan/load";
inline constexpr auto clanSeen = "/clan/seen";
inline constexpr auto clanFetch = "/clan/fetch";
inline constexpr auto clanEdit = "/clan/edit";
inline constexpr auto clanSearch = "/clan/search";
inline constexpr auto clanSuggest = "/clan/suggest";
inline constexpr auto clanStatistics = "/clan/statistics";
inline constexpr auto clanRanking = "/clan/ranking";
inline constexpr auto clanReport = "/clan/report";
inline constexpr auto clanLeave = "/clan/leave";
inline constexpr auto clanKick = "/clan/kick";
inline constexpr auto clanDonate = "/clan/donate";
inline constexpr auto clanChangeState = "/clan/change/state";
inline constexpr auto clanInvitation = "/clan/invitation";
// Not the same request as clanJoinReject, whose path has "/join" in it; a mix-up of the two still
// compiles.
inline constexpr auto clanReject = "/clan/reject";
inline constexpr auto clanJoinRequest = "/clan/join/request";
inline constexpr auto clanJoinAccept = "/clan/join/accept";
inline constexpr auto clanJoinReject = "/clan/join/reject";
inline constexpr auto clanMembershipUpgrade = "/clan/membership/upgrade";
inline constexpr auto clanMembershipDowngrade = "/clan/membership/downgrade";
inline constexpr auto clanFetchAdvertisesForUser = "/clan/fetch_advertises_for_user";
inline constexpr auto clanFetchAdvertisesForAdmin = "/clan/fetch_advertises_for_admin";
inline constexpr auto clanCreateAdvertise = "/clan/create_advertise";

// Several of these differ from the paths of the game group by the "/clan" prefix alone, such as
// clanGameFetch and gameFetch.
inline constexpr auto clanGameRandom = "/clan/game/random";
inline constexpr auto clanGameFetch = "/clan/game/fetch";
inline constexpr auto clanGamePlay = "/clan/game/play";
inline constexpr auto clanGameSubmit = "/clan/game/submit";
inline constexpr auto clanGameRoundFetch = "/clan/game/round/fetch";
inline constexpr auto clanGameStatus = "/clan/game/status";
inline constexpr auto clanGameClaim = "/clan/game/claim";

inline constexpr auto tournamentAttend = "/tournament/attend";
inline constexpr auto tournamentFetch = "/tournament/fetch";
inline constexpr auto tournamentPlay = "/tournament/play";
inline constexpr auto tournamentSubmit = "/tournament/submit";
inline constexpr auto tournamentCacheUpdate = "/tournament/cache/update";
inline constexpr auto tournamentGiveup = "/tournament/giveup";

inline constexpr auto newsSeen = "/news/seen";
inline constexpr auto newsClick = "/news/click";
// AssetUpdateManager posts to this one and reads the update from "data" in the reply.
inline constexpr auto assetUpdate = "/asset/update";

// Under recordBaseUrl.
inline constexpr auto recordCategories = "/category_game/list";
inline constexpr auto recordSubmit = "/game/submit";
inline constexpr auto recordSurvive = "/game/survive";

}  // namespace velmora::ServerPaths
