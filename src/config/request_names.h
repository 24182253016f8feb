/*
 * Gives each kind of request one fixed text, so that the code that sends it and the code that
 * recognises it by name can't drift apart. The texts are matched as they stand, capitals and
 * underscores included, and follow no common style. Changing one starts a new series in analytics
 * and can stop a reply from being recognised for deciphering.
 */
#pragma once

// What requests are called: in analytics, and for the REST client, which deciphers the replies to some of
// them.
namespace velmora::RequestNames {

// Each constant is a const char*, so == between two of them compares addresses; compare through
// std::string_view or std::string to compare the text.
inline constexpr auto getOneVori = "GetOneVori";
inline constexpr auto pushNotification = "PushNotification";
inline constexpr auto sendInviteCode = "send_invite_code";
inline constexpr auto fastRegister = "fastRegister";
inline constexpr auto login = "login";
inline constexpr auto setCategory = "set_category";
inline constexpr auto submitAnswer = "submitAnswer";
inline constexpr auto fetchMessages = "fetch_messages";
inline constexpr auto deleteMessages = "delete_messages";
inline constexpr auto blockUser = "block_user";
inline constexpr auto unblockUser = "unblock_user";
inline constexpr auto reportChat = "report_chat";
inline constexpr auto reloadHearts = "reloadHearts";
inline constexpr auto reportUsername = "reportUsername";
// The text can't be worked out from the constant's name: this one has underscores, while the next
// is all capitals without any. Use the constant instead of typing the text.
inline constexpr auto fetchClanUserAds = "fetch_clan_user_ads";
inline constexpr auto fetchClanAds = "FETCHCLANADS";
inline constexpr auto createClanAds = "CreateClanAds";
inline constexpr auto fetchClan = "fetchClan";
inline constexpr auto leaveClan = "leaveClan";
inline constexpr auto rejectFromClan = "RejectFromClan";
inline constexpr auto acceptToClan = "AcceptToClan";
inline constexpr auto kickFormClan = "KickFormClan";
inline constexpr auto clanGameFetch = "ClanGameFetch";
inline constexpr auto clanGameReward = "ClanGameReward";
inline constexpr auto clanStartRound = "ClanStartRound";
inline constexpr auto clanFetchRound = "ClanFetchRound";
inline constexpr auto getClanRanks = "GetClanRanks";
inline constexpr auto clanStatus = "ClanStatus";
inline constexpr auto reportClanName = "reportClanName";
inline constexpr auto luckyWheelLoad = "LuckyWheelLoad";
inline constexpr auto luckyWheelPrize = "LuckyWheelPrize";
inline constexpr auto luckyWheelVerifyAd = "LuckyWheelVerifyAd";
inline constexpr auto shopFlags = "shopFlags";
inline constexpr auto verifyPayment = "VerifyPayment";
inline constexpr auto requestPurchaseInitialization = "RequestPurchaseInitialization";
// This and getShopPackagesOld are separate names, so analytics counts the two requests apart.
inline constexpr auto shopPackages = "shopPackages";
inline constexpr auto getShopPackagesOld = "getShopPackagesOld";
inline constexpr auto categorySync = "CategorySync";
inline constexpr auto sendLoginOTP = "SendLoginOTP";
inline constexpr auto startRandomGame = "StartRandomGame";
inline constexpr auto refresh = "Refresh";
inline constexpr auto submitRecord = "SubmitRecord";
inline constexpr auto categoryRecord = "CategoryRecord";
// The four tournament names are in capitals with underscores, unlike the clan's "ClanGameFetch"; a
// search that ignores this misses them.
inline constexpr auto tournamentFetch = "TOURNAMENT_FETCH";
inline constexpr auto tournamentAttend = "TOURNAMENT_ATTEND";
inline constexpr auto tournamentPlay = "TOURNAMENT_PLAY";
inline constexpr auto tournamentQuestions = "TOURNAMENT_QUESTIONS";

}  // namespace velmora::RequestNames
