/*
 * Sends a restless player through the game region by region, as one parameterised test with a
 * table row for each region. The test starts a guest with the row's preparation, walks each way
 * once to prove that it still leads somewhere, and then rushes about there for some rounds. Only a
 * run without a fatal failure goes on to compare the records.
 */
#include "restless_player.h"

namespace velmora {
namespace {

// Pages that belong together. `prepare` runs before the player comes there.
struct Region {
  const char* name;
  std::vector<Way> ways;
  std::function<void(RestlessPlayer&)> prepare = [](RestlessPlayer&) {};
  double pause = 0;  // in seconds, after each rush
};
// googletest finds this by the argument's type and prints the name in its messages instead of raw
// bytes.
void PrintTo(const Region& region, std::ostream* out) { *out << region.name; }

const Region kRegions[] = {
    {"FirstSteps", {}},
    {"Matches", {{"New Game", "Random Opponent"}, {"New Game", "Search Player"}, {"Party"}}},
    {"Chats",
     {{"My Turn", "Chat"}, {"My Turn"}},
     [](RestlessPlayer& game) {
       game.me().GameInvite(game.company.leader().id, {}, {}, false);
       // The new game has to be in the list before the next line takes the first one.
       game.player.settle();
       game.company.begin(game.me().games.front()->id);
     }},
    {"Records", {{"Record", "Start Record"}, {"Record"}}},
    {"Tournaments", {{"Star League", "Join"}}},
    {"Shop",
     {{"Shop"}, {"Shop", "Second Tab"}, {"Settings", "Gift Code"}, {"Free Coins"}, {"Lucky Wheel", "Spin"}}},
    {"Rankings", {{"Statistics"}, {"Statistics", "Level Ranking"}, {"Profile"}, {"Weekly Ranks"}}},
    {"Settings",
     {{"Settings", "Account"},
      {"Settings", "Game Settings"},
      {"Settings", "Report Problem"},
      {"Settings", "Social Media"},
      {"Free Coins", "Invite Friends"}}},
    {"Questions",
     {{"Settings", "Question Factory", "Agree", "Confirm Rules", "Write Question"},
      {"Settings", "Question Factory", "Agree", "Confirm Rules", "Review Questions"},
      {"Settings", "Question Factory", "Agree", "Confirm Rules", "My Questions"}}},
    // Through riddle nights, their cards and a quiz week, from before they begin until they are over.
    {"News",
     {{"Inbox", "Follow Card", "OK"}, {"Special Event"}, {"Quiz Pass"}, {"Inbox"}},
     [](RestlessPlayer& game) { game.waitForNews(); },
     8 * 3600},
    {"Clans", {{"Clan"}, {"Clan", "Second Tab"}, {"Clan", "Third Tab"}}},
    // Several of them, with their ends and prizes.
    {"GamesOfClans",
     {{"Clan", "Clan Game"}, {"Clan", "Third Tab"}},
     [](RestlessPlayer& game) { game.server.readyClan(game.me().id); },
     5 * 3600},
};

struct Restless : RestlessPlayer, testing::WithParamInterface<Region> {};

TEST_P(Restless, NeverGetsStuck) {
  const Region& region = GetParam();
  // FirstSteps alone has no ways, so it starts at level 1 and the others at level 8.
  begin(region.ways.empty() ? 1 : 8, [&] { region.prepare(*this); });
  for (const Way& way : region.ways) {
    goHome();
    ASSERT_TRUE(follow(way)) << way.back();
  }
  // A fatal assertion returns only from the function it stands in, so the loop has to ask for one
  // itself.
  for (int round = 0; round < rounds(10) && !HasFatalFailure(); ++round) {
    server.setPlayer(id, "hearts", 5);
    if (hands.oneIn(2)) goHome();
    // Unlike above, a missing button is no failure here, since trouble may have changed what is
    // offered.
    if (!region.ways.empty()) follow(hands.anyOf(region.ways));
    rush();
    // Ten rounds with eight hours after each take News through 80 hours.
    if (region.pause > 0) pass(region.pause);
  }
  if (!HasFatalFailure()) checkRecords();
}

INSTANTIATE_TEST_SUITE_P(In, Restless, testing::ValuesIn(kRegions),
                         [](const auto& region) { return region.param.name; });

}  // namespace
}  // namespace velmora
