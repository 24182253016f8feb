#pragma once
#include <string>

#include "server/world.h"

namespace velmora::server {

constexpr int kGameLimit = 5;  // running games without an unlimited period
constexpr int kGameCost = 75;  // coins for one more
constexpr int kUnlimitedCost = 200;
constexpr int kMaxHearts = 5;
constexpr int kHeartSeconds = 5400;
constexpr int kRecordLevel = 4;    // opens record mode
constexpr int kRecordWinners = 3;  // of a day or week, who get a medal in its ranking
constexpr int kClanLevel = 6;      // opens clans
constexpr int kClanCost = 1000;    // coins for founding one
constexpr int kClanPlaces = 38;
constexpr int kDonationStep = 50;  // coins for a ticket to a clan's games, and for experience
constexpr int kDonationXp = 10;
constexpr int kDailyDonations = 500;
constexpr int kAdReward = 30;
constexpr int kInviteReward = 100;                      // for each of the two
constexpr int kQuestionReward = 10, kReviewReward = 5;  // for an accepted question, for a verdict

constexpr const char* kCurrencyCode = "AED";
inline constexpr Phrase kCurrency{"درهم", "درهم", "AED"};

// What all clients are told about the game's rules and about what is switched on.
Json clientConfig(const std::string& brokerHost, int brokerPort);
// The same for one player, with what differs from player to player.
Json configOf(World& world, const Player& player);

}  // namespace velmora::server
