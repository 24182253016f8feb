#pragma once
#include <string>

#include "core/settings.h"

namespace velmora {

struct AdUnitEntry {
  std::string unitId, unitName;
};

// The places in the game that show ads. Rewarded and native ads are asked for by their unit at the ad
// network, interstitials by the name of their place.
namespace AdPlacementIds {

inline constexpr auto FreeCoinZone = "Free Coin";
inline constexpr auto StarLeagueZone = "Star League";
inline constexpr auto ExtraGameZone = "Extra Game";
inline constexpr auto WheelOfFortuneZone = "Wheel of Fortune";
inline constexpr auto GameSceneNativeZone = "Game Scene native";
inline constexpr auto QuestionScene2Zone = "Question Scene 2";
inline constexpr auto GameExitZone = "Game Exit";
inline constexpr auto QuestionScene1Zone = "Question Scene 1";
inline constexpr auto PvpInterstitialZone = "Pvp Interstitial";
inline constexpr auto TournamentInterstitialZone = "Tournament Interstitial";

inline std::string FreeCoinUnitId() { return Settings::text("ads.freeCoin"); }
inline std::string StarLeagueUnitId() { return Settings::text("ads.starLeague"); }
inline std::string ExtraGameUnitId() { return Settings::text("ads.extraGame"); }
inline std::string WheelOfFortuneUnitId() { return Settings::text("ads.wheelOfFortune"); }
inline std::string GameSceneNativeUnitId() { return Settings::text("ads.gameSceneNative"); }
inline std::string QuestionScene2UnitId() { return Settings::text("ads.questionScene2"); }
inline std::string GameExitUnitId() { return Settings::text("ads.gameExit"); }
inline std::string QuestionScene1UnitId() { return Settings::text("ads.questionScene1"); }
inline std::string PvpInterstitialUnitId() { return Settings::text("ads.pvpInterstitial"); }
inline std::string TournamentInterstitialUnitId() { return Settings::text("ads.tournamentInterstitial"); }

}  // namespace AdPlacementIds
}  // namespace velmora
