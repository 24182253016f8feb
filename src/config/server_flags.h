#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace velmora {

enum class CategoryInterstitialMode : int {
  INACTIVE,
  FIRST_ROUND_AFTER_SET_CATEGORY,
  ALL_ROUNDS_AFTER_SET_CATEGORY
};
enum class TournamentInterstitialMode : int { INACTIVE, ACTIVE };

// The reward of one place of a tournament.
struct TournamentAward {
  int rewardId = 0;
  int coins = 0;
  int experience = 0;
  std::string title;
};

// What the game server may tune, with the values that hold until it does. A value that it has sent stays
// until it sends another, also when somebody else signs in. Main thread only.
namespace ServerFlags {

// Features.
inline bool haveInviteToClan = true;
inline int questionFactoryInFreeCoin = 1;  // 0 hides the entries for writing and reviewing questions
inline bool freeCoinReferralSection = false;
inline bool canHaveFreeCoin = true;
inline bool hasVsFriends = false;
inline int highSecurity = 0;
inline std::string extraGameType = "BOTH";
inline bool bugReportButtonEnabled = false;
inline int gameMatchAnimationDuration = 1000;  // milliseconds
inline bool showEmtiaazPayment = false;
inline bool showKipoPayment = true;
inline bool haveFrodTimer = false;
inline bool newLoginSceneEnabled = false;
inline std::vector<int> hintPrices;
inline bool canShowSubmitPhoneNumberPopup = true;
inline int submitPhoneNumberPopupPeriod = 172800;  // seconds
inline bool unlimitedGameNewDesignEnabled = false;
inline bool showReportUsernamePopup = true;
inline bool heartsEnabled = true;

// Coins shown for what earns them.
inline int adRewardCoins = 30;
inline int reviewQuestionRewardCoins = 0;
inline int submitQuestionRewardCoins = 10;
inline int emailVerificationRewardCoins = 200;
inline int phoneNumberRewardCoins = 300;
inline int inviteRewardCoins = 100;

// Texts of the game-info popup, shown as they are.
inline std::string maxWonXp = "1-27";
inline std::string maxTieXp = "1-18";
inline std::string maxLostXp = "1-9";
inline std::string giveupXp = "0";
inline std::string wonCoins = "0";
inline std::string tieCoins = "0";
inline std::string lostCoins = "0";
inline std::string giveupCoins = "0";

// Lucky wheel.
inline bool luckySpinInFreeCoinScene = false;
inline bool luckySpinInMainScene = false;
inline bool hasFreeLuckySpin = false;
inline bool videoAdInFreeCoinScene = true;

// Record mode.
inline int maxHearts = 5;
inline bool showUserAvatarInRankList = false;
inline int recordWinnersCount = 100;
inline int heartReviveDuration = 5400;  // seconds
inline int recordSurviveTime = 5000;    // milliseconds
inline int heartReloadLimit = 10;
inline bool sendReloadHeartRequests = true;
inline int recordMinLevel = 4;
inline int64_t recordFinishedAt = 0;  // local seconds; half a day after the start at first

// Tournaments.
inline int tournamentRequiredLevel = 8;
inline int tournamentSize = 10;
inline int tournamentTotalTime = 3600;  // seconds
inline int tournamentFirstRankCoins = 400;
inline int tournamentSecondRankCoins = 200;
inline int tournamentThirdRankCoins = 100;
inline std::vector<int> tournamentStars;  // first place first
inline int tournamentRemainingAdTimes = 3;
inline int64_t tournamentNextAdAt = 0;                 // Unix seconds
inline std::vector<TournamentAward> tournamentAwards;  // first place first

// Clans.
inline int clanDailyDonationLimit = 500;
inline int donationBaseXp = 10;
inline int donationBaseAmount = 50;
inline int clanRequiredLevel = 6;
inline int clanMinSizeForWar = 10;
inline int clanCreationCost = 1000;
inline int clanWarPlayPeriod = 2;  // seconds
inline int clanWarEntranceCoefficient = 50;
inline int clanGameLimit = 2;
inline bool clanHasFriendInvitation = true;
inline int clanMaxSize = 38;
inline bool clanActive = true;
inline int clanRoundCount = 19;

// Ads.
inline CategoryInterstitialMode pvpInterstitialMode = CategoryInterstitialMode::INACTIVE;
inline TournamentInterstitialMode tournamentInterstitialMode = TournamentInterstitialMode::INACTIVE;
inline bool tapsellBannersEnabled = false;
inline bool tapsellQuestionSceneEnabled = false;
inline bool tapsellGameSceneEnabled = false;

inline std::string currencyCode = "AED";
inline std::string currencySymbol = "درهم";

// Web pages; the settings give the first addresses.
inline std::string hqLandingUrl;
inline std::string communityUrl;
inline int64_t communityNotifDateTime = 0;  // Unix seconds of its newest content

}  // namespace ServerFlags
}  // namespace velmora
