#pragma once
#include <array>
#include <string_view>

namespace velmora {

// The moments that both the metrics and the attribution service count.
inline constexpr std::array<std::string_view, 33> AnalyticsEventNames = {"GamePercentageHint",
                                                                         "GameDeleteTowWrongHint",
                                                                         "GameAnswerAgainHint",
                                                                         "GameFreezeTimeHint",
                                                                         "AttendToNewTournament",
                                                                         "LoadPlayer",
                                                                         "RegisterNewUser",
                                                                         "LoginSuccessful",
                                                                         "searchParty",
                                                                         "UseUnlimitedGame",
                                                                         "PressShare",
                                                                         "VisitLoginScen",
                                                                         "VisitShopScene",
                                                                         "FirstPurchase",
                                                                         "PurchaseSuccess",
                                                                         "PurchaseFail",
                                                                         "AcceptGame",
                                                                         "RejectGame",
                                                                         "GiveUp",
                                                                         "ClanJoin",
                                                                         "StartClanGame",
                                                                         "StartClanRandomGame",
                                                                         "BuyBooster",
                                                                         "FirstAdWatched",
                                                                         "AdWatched",
                                                                         "RandomGame",
                                                                         "RoundCompletedTotal",
                                                                         "TutorialStart",
                                                                         "TutorialEnd",
                                                                         "CompletedFirstGame",
                                                                         "6th RoundCompleted",
                                                                         "Level 5",
                                                                         "Level 10"};

}  // namespace velmora
