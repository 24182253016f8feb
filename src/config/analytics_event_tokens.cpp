#include "config/analytics_event_tokens.h"

#include <algorithm>
#include <stdexcept>

#include "core/settings.h"

namespace velmora::AnalyticsEventTokens {

namespace {

// In the order in which the setting lists the tokens.
constexpr std::string_view kEvents[] = {"GamePercentageHint",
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
static_assert(std::size(kEvents) == 33);

}  // namespace

std::string get(std::string_view eventName) {
  auto event = std::ranges::find(kEvents, eventName);
  if (event == std::end(kEvents)) throw std::out_of_range("no attribution event " + std::string(eventName));
  return Settings::get("attribution.events")[static_cast<size_t>(event - kEvents)].toText();
}

}  // namespace velmora::AnalyticsEventTokens
