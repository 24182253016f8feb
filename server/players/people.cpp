/*
 * Fills the world with the server's own players and keeps them busy without real games.
 * settlePeople() reads names and looks from a file, and moveIn() adds whoever is missing, with an
 * invented past. letPeoplePlay() gives all bots the results of further days. The functions at the
 * end decide how bots answer and how long they wait. Luck is seeded by edition or day, so the
 * order of the draws is part of the outcome.
 */
#include "server/players/people.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <stdexcept>

#include "core/files.h"
#include "core/match_rules.h"
#include "server/chance.h"
#include "server/due.h"
#include "server/players/awards.h"
#include "server/rewards.h"
#include "server/scores.h"
#include "server/tournaments/tournament_people.h"

namespace velmora::server {

namespace {

// Makes up the results of many games at once. A random part below 100 before each division rounds
// up or down by chance, so that small numbers keep their average: one game at skill 50 gives (45 +
// 0 to 99) / 100, a win in 45 of 100 cases.
Results play(int games, int skill, Luck& luck) {
  constexpr int kAsked = kRounds * kQuestions;
  constexpr int kTiedPercent = 8;
  Results results;
  results.won = (games * (20 + skill / 2) + luck.below(100)) / 100;
  // Ties can't take more than the wins have left, so the losses never fall below zero.
  results.tied = std::min(games - results.won, (games * kTiedPercent + luck.below(100)) / 100);
  results.lost = games - results.won - results.tied;
  // Spreads the expected number by up to one answer a game in either direction, and keeps it
  // between none and all.
  results.correct =
      std::clamp(games * kAsked * skill / 100 + luck.below(2 * games + 1) - games, 0, games * kAsked);
  // A perfect game needs every answer right, so the chance of one answer is raised to the number
  // of questions.
  results.perfect = static_cast<int>(games * std::pow(skill / 100.0, kAsked));
  return results;
}

// Whoever has come far plays more.
int gamesIn(const Player& player, int days, Luck& luck) {
  // The most games a day grow from 1 at level 1 to 6 from level 60 on. About every second day has
  // none.
  const int most = 1 + std::min(player.level, 60) / 12;
  int games = 0;
  for (int day = 0; day < days; ++day)
    if (luck.inHundred(50)) games += 1 + luck.below(most);
  return games;
}

int playDays(Player& player, int days, Luck& luck) {
  return rewardAll(player, play(gamesIn(player, days, luck), player.skill, luck));
}

Avatar look(const Json& people, Edition edition, const char* group, Luck& luck) {
  // Faces depend on the edition, eyes, mouths and specials on the group, and hair on both. The
  // braces are worked out from left to right, which keeps the order of the draws.
  const Json &everywhere = people[group], &here = people[nameOf(edition)];
  Avatar look{.face = luck.oneOf(here["faces"]),
              .eye = luck.oneOf(everywhere["eyes"]),
              .mouth = luck.oneOf(everywhere["mouths"]),
              .hair = luck.oneOf(here[group]["hairs"])};
  if (luck.inHundred(35)) look.special = luck.oneOf(everywhere["specials"]);
  return look;
}

// Many have just begun, few are masters.
Player newcomer(const std::string& name, Edition edition, Luck& luck) {
  // Squaring the experience keeps most of them low: 0 gives 2 games, 0.5 gives 10, and close to 1
  // there are about 1300. The skill grows with it, from 42 up to 86.
  const double experience = luck.below(1000) / 1000.0;
  const int games = static_cast<int>(2 * std::exp(6.5 * experience * experience));
  Player player{.name = name, .edition = edition, .bot = true, .guest = false};
  player.skill = 42 + static_cast<int>(36 * experience) + luck.below(10);
  rewardAll(player, play(games, player.skill, luck));
  if (luck.inHundred(30)) player.writingScore = luck.below(2 * player.level);
  return player;
}

Json readPeople() {
  const std::string path = SERVER_DATA "/people.json";
  auto people = Json::parse(Files::read(path).value_or(""));
  if (!people) throw std::runtime_error(path + " can't be read");
  return *people;
}

// Names that nobody has yet: of a new server all, of one from an earlier version those that have come since.
std::set<std::string> missing(World& world, const Json& names) {
  // Half-spaces and capitals make no difference. Players of all editions count, people too, so a
  // name that somebody has taken is left to them.
  constexpr const char* kFree =
      "SELECT value FROM json_each(?) WHERE NOT EXISTS (SELECT 1 FROM players WHERE "
      "replace(name, char(0x200C), '') = replace(value, char(0x200C), '') COLLATE NOCASE)";
  // The set also sorts the names. Each draw depends on those before it, so the order matters.
  std::set<std::string> found;
  for (const auto& row : world.rows(kFree, {names.dump()})) found.insert(row["value"].toText());
  return found;
}

// Every week has had its winners, and they were among the best of today.
void honour(World& world, const std::vector<int64_t>& masters, Luck& luck) {
  constexpr int kWeeks = 30;
  constexpr const char* kAward =
      "INSERT OR IGNORE INTO awards SELECT value ->> 0, value ->> 1, 'week ' || (value ->> 2) FROM "
      "json_each(?)";
  const auto places = static_cast<int>(kWeeklyPrizes.size());
  // With fewer masters than places, somebody would win twice in the same week.
  if (masters.size() < kWeeklyPrizes.size()) return;
  Json earned = Json::array();
  // Begins two weeks ago, because moveIn() gives the last week scores of its own, from which
  // payWeek() can tell the winners.
  for (int ago = 2; ago < kWeeks; ++ago) {
    // Draws one master, and those who follow in the list take the next places, going round at its
    // end. Of five masters, a draw of 4 gives the places to 4, 0 and 1.
    const int best = luck.below(static_cast<int>(masters.size()));
    for (int place = 0; place < places; ++place)
      earned.add(Json::array({masters[static_cast<size_t>(best + place) % masters.size()], place + 1,
                              number(Period::Week) - ago}));
  }
  world.run(kAward, {earned.dump()});
}

struct Newcomer {
  Player player;
  int before, since;  // points of the last week and of this one
};

std::vector<Newcomer> findNewcomers(World& world, Edition edition, const Json& people, Luck& luck) {
  constexpr int kTournaments = 80;  // rounds of them so far
  std::vector<Newcomer> found;
  for (const char* group : {"women", "men"}) {
    const auto names = missing(world, people[nameOf(edition)][group]["names"]);
    for (const auto& person : names) {
      auto player = newcomer(person, edition, luck);
      player.avatar = look(people, edition, group, luck);
      // Last week is played before this one, on top of the past from newcomer(). The points are
      // kept apart because they go to different weeks of the board.
      const int before = playDays(player, 7, luck), since = playDays(player, daysOfThisWeek(), luck);
      found.push_back({player, before, since});
    }
  }
  // The pointers are taken only when the list is complete, since a growing vector may move its
  // elements.
  std::vector<Player*> players;
  for (auto& newcomer : found) players.push_back(&newcomer.player);
  holdTournaments(players, kTournaments, luck);
  return found;
}

void moveIn(World& world, Edition edition, const Json& people) {
  constexpr int kMaster = 30;  // level
  // The edition is the seed, so the same missing names get the same looks and pasts on any server.
  Luck luck(static_cast<int64_t>(edition));
  std::vector<Json> lastWeek, thisWeek;
  std::vector<int64_t> masters;
  for (const auto& [player, before, since] : findNewcomers(world, edition, people, luck)) {
    const auto id = world.add(player).id;
    // Whoever earned nothing gets no row. The id comes from the world, so scores can only be
    // gathered after the player was added.
    if (before) lastWeek.push_back(Json::array({id, before}));
    if (since) thisWeek.push_back(Json::array({id, since}));
    if (player.level >= kMaster) masters.push_back(id);
  }
  // The 1 at the end puts these points into the week before the running one.
  addScores(world, pointsBoard(edition), Period::Week, lastWeek, 1);
  addScores(world, pointsBoard(edition), Period::Week, thisWeek);
  honour(world, masters, luck);
}

}  // namespace

void settlePeople(World& world) {
  const auto people = readPeople();
  for (auto edition : {Edition::Arabic, Edition::Persian, Edition::English}) moveIn(world, edition, people);
}

void letPeoplePlay(World& world, int days) {
  constexpr int kTournaments = 2;  // rounds of them a day
  // All draws of a day come from its number. Nothing here notes which days have been played, so
  // callers have to count them.
  Luck luck(number(Period::Day));
  std::map<Edition, std::vector<Json>> earned;
  std::map<Edition, std::vector<Player*>> people;
  for (const auto& row : world.rows("SELECT id FROM players WHERE bot")) {
    auto& player = world.player(row["id"].toInt64());
    // The pointers are used again for the tournaments, so the players must stay where they are
    // until this function ends.
    people[player.edition].push_back(&player);
    if (const int points = playDays(player, days, luck))
      earned[player.edition].push_back(Json::array({player.id, points}));
  }
  for (const auto& [edition, players] : people) holdTournaments(players, days * kTournaments, luck);
  for (const auto& [edition, pairs] : earned) addScores(world, pointsBoard(edition), Period::Week, pairs);
}

int skillIn(const Player& player, int category) {
  constexpr int kReach = 12;  // to either side
  // Gives everybody strong and weak categories without storing them: the same player and category
  // always lean the same way, from -12 to 12. Player 10 in category 4 has 122 % 25 - 12 = 10, so a
  // skill of 60 counts as 70.
  const auto leaning = static_cast<int>((player.id * 7 + category * 13) % (2 * kReach + 1)) - kReach;
  return std::clamp(player.skill + leaning, 5, 98);
}

int answerOf(const World& world, const Player& player, int category, const Question& question, size_t n) {
  const int told = world.switches.opponentCorrect;
  // n may count on through the whole game, as the remainder gives the place within the round. If
  // the switch is set, the first answers of each round are right. Otherwise a skill of 70 there
  // and difficulty 3 make a chance of 60 in 100.
  const bool right = told >= 0 ? static_cast<int>(n % kQuestions) < told
                               : chance(100) < skillIn(player, category) + 20 - 10 * question.difficulty;
  // The wrong choice is the next one, and after 4 comes 1, so it can't be the right one by
  // accident.
  return right ? question.correct : question.correct % 4 + 1;
}

int pauseOfPeople(const World& world, int usual) {
  const int told = world.switches.opponentDelay;
  // Even a switch set to 0 can't bring the pause below kAfterReply.
  return std::max(kAfterReply, told >= 0 ? told : usual);
}

}  // namespace velmora::server
