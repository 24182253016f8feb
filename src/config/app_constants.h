#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "config/players_own.h"
#include "core/hints.h"
#include "core/localization.h"

namespace velmora {

enum class StoreMarket {
  Bazaar = 1,
  Myket,
  Sibche,
  Apple,
  Iranapps,
  Parshub,
  Direct,
  Ario,
  Unknown,
  GooglePlay
};

enum class ExtraGame { None, ForCoins, ForAdvert };

// What is fixed before the server's first reply, and the few values that several screens share. Start-up
// calls Initialize, SetServer, SetLanguageValue and SetPathsForLanguage, in this order, before the first
// request. Main thread only.
namespace AppConstants {

// Build switches.
inline bool directRandomGameButton = false;               // the random-game button searches at once
inline constexpr bool assetUpdateOnLoad = false;          // a load reply may start a content update
inline constexpr bool rateUsAsksOpinion = true;           // the rate-us popup asks for an opinion first
inline constexpr bool giftShopButtons = false;            // on the game page and in the clan
inline constexpr bool clubButton = false;                 // in the settings
inline constexpr bool secondaryAnalyticsEnabled = true;   // events also go to the second analytics service
inline constexpr bool useNativeDeviceId = false;          // ask the native identity bridge
inline constexpr bool specialEventsEnabled = true;        // show the player's current special event
inline constexpr bool blogButton = false;                 // in the settings
inline constexpr bool internationalEdition = true;        // a reload opens "Loading Scene International"
inline constexpr bool inviteWithCode = true;              // the invite popup shares the player's code
inline constexpr bool checkOtherEditionInstalled = true;  // in builds for a local market
inline constexpr bool tournamentLockBelowLevel = true;    // the button is drawn disabled below the level
inline constexpr bool startChattingGuide = true;          // on the game page
inline bool recordTabShowsStatistics = true;              // the setting "recordMode" turns it off

inline const std::string appVersion = "3.1.6741";
inline constexpr int requestTimeout = 15;          // seconds
inline constexpr int roundClickTutorialGames = 3;  // random games before that tutorial
inline constexpr int rankListTopSize = 30;         // players below count as outside the top
inline int assetVersion = 90;                      // of the catalogues that come with the program

// Servers. A request's address is one of the bases followed by a path.
inline std::string baseUrl;
inline std::string factoryBaseUrl;
inline std::string paymentBaseUrl;
inline std::string recordBaseUrl;
inline std::string mqttHost;
inline int mqttPort = 0;
inline std::string playerTopicPrefix = "/player/";  // followed by the player's id
inline std::string clanTopicPrefix = "/clan/";
inline std::string privacyPolicyUrl;

// The store edition.
inline StoreMarket market = StoreMarket::GooglePlay;
inline std::string analyticsApiKey;
inline std::string attributionKey;
inline std::string storeLink;

// Rules of the game, in coins and seconds; the player's data replaces them.
inline int unlimitedGameCost = 200;
inline int extraGameCost = 75;
inline int activeGameLimit = 5;
inline int gameExpirationThreshold = 43200;
inline int64_t unlimitedGameDuration = 0;
inline double unlimitedGamePriceFactor = 1.0;
inline int64_t unlimitedOfferExpiresAt = 0;
inline std::map<HintType, int> hintPriceTable;

// Shared by several screens.
inline PlayersOwn<bool> extraGamePaid;   // requests for games say so until one has started
inline PlayersOwn<ExtraGame> extraGame;  // beyond the limit, which the player has got but not started yet
inline bool rateUsDataPending = true;    // the stored answer to the rate-us popup has still to be read
inline int64_t rateUsLastShown = 0;      // Unix seconds
inline bool rateUsShouldShow = false;

// The states of a tournament.
inline constexpr std::string_view stateWaitingForPlayers = "WAITING_FOR_PLAYERS";
inline constexpr std::string_view stateWaitingForResult = "WAITING_FOR_RESULT";
inline constexpr std::string_view statePlaying = "PLAYING";
inline constexpr std::string_view stateFinished = "FINISHED";
inline constexpr std::string_view stateGiveUp = "GIVE_UP";
inline constexpr std::string_view stateSync = "SYNC";
inline constexpr std::string_view stateContinue = "CONTINUE";
inline constexpr std::string_view stateQueuedForExpiring = "TOURNAMENT_QUEUED_FOR_EXPIRING";

// What the setting "language" says: "ar", "fa" or "en". For Localization::currentLanguage, before the first
// text is shown.
Language editionLanguage();

void Initialize();
void SetDefaultHintPrices();  // only where there is no price yet
void SetUpMarket(StoreMarket market);
void SetPrivacyPolicyUrl();
// "secure", "europe", the name of a test server, or else the international one.
void SetServer(std::string_view name);
void SetLanguageValue(Language language);
void SetPathsForLanguage(Language language);
// Whose country is known plays the international store's edition.
void SetMarketFromCountry(std::string_view countryCode);

}  // namespace AppConstants
}  // namespace velmora
