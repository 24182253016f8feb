/*
 * Takes coins from members for their clan and keeps the boards that tell who gave how much.
 * donate() makes its checks and calls pay(), which may still refuse, before it changes the clan,
 * the tickets and the boards, so a refusal leaves no trace there. The daily limit is read from the
 * board of all clans, so changing clans doesn't start it anew.
 */
#include "server/clans/donations.h"

#include "server/clans/clan_feed.h"
#include "server/client_config.h"
#include "server/rewards.h"

namespace velmora::server {

namespace {

constexpr Phrase kTooMuch{
    "هذا أكثر مما يمكنك التبرع به اليوم.",
    "این بیشتر از چیزی است که امروز می‌توانید اهدا کنید.",
    "That's more than you can still donate today."};

// Needs a player with a clan: with clan 0 both boards would be the same one, and the coins would
// count twice.
void note(World& world, const Player& player, int coins) {
  for (const auto& board : {donationBoard(0), donationBoard(player.clan)}) {
    addScore(world, board, player.id, coins);
    addScores(world, board, Period::Ever, {Json::array({player.id, coins})});
  }
}

}  // namespace

std::string donationBoard(int64_t clan) { return clan ? "donations/" + std::to_string(clan) : "donations"; }

int donatedBy(World& world, const Player& player, Period period) {
  return scoreIn(world, donationBoard(0), period, player.id);
}

int donatedTo(World& world, int64_t clan, const Player& player, Period period) {
  return scoreIn(world, donationBoard(clan), period, player.id);
}

Donor bestDonor(World& world, int64_t clan, Period period) {
  const auto best = leaders(world, donationBoard(clan), period, 1);
  return best.empty() ? Donor{} : Donor{best[0]["id"].toInt64(), best[0]["score"].toInt()};
}

bool canDonate(World& world, const Player& player, int coins) {
  return player.coins >= coins && donatedBy(world, player, Period::Day) + coins <= kDailyDonations;
}

Json donate(World& world, Player& player, int coins) {
  auto& clan = world.clan(player.clan);
  if (coins <= 0 || coins % kDonationStep) throw Refusal(phrases::kOutdated);
  // Subtracting keeps a huge `coins` from overflowing, as adding it to the day's sum could.
  if (coins > kDailyDonations - donatedBy(world, player, Period::Day)) throw Refusal(kTooMuch);
  pay(player, coins);
  clan.coins += coins;
  // Three steps buy three tickets and bring three times kDonationXp.
  const int steps = coins / kDonationStep;
  player.tickets += steps;
  note(world, player, coins);
  tellClan(world, clan.id, Event::CLAN_USER_DONATE,
           Json::object({{"clan_member", player.id}, {"amount", coins}}));
  return gain(player, 0, steps * kDonationXp);
}

}  // namespace velmora::server
