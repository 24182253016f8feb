/*
 * Founds the clans listed in a data file with bots as members, and later lets clans of bots alone
 * play, donate and advertise. For each plan found() takes free bots, plays the past games on a
 * clan that isn't in the world yet, adds it, and then writes members, donations, awards and
 * perhaps an advert under the new id. fillClan() stands apart: it brings bots into a given clan
 * through enterClan().
 */
#include "server/clans/own_clans.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "core/files.h"
#include "server/chance.h"
#include "server/clan_games/clan_game_result.h"
#include "server/clans/clan_adverts.h"
#include "server/clans/clans.h"
#include "server/clans/donations.h"
#include "server/client_config.h"
#include "server/players/awards.h"

namespace velmora::server {

namespace {

// A list that can't be parsed throws, and settleClans() reads it before it touches the world.
Json readClans() {
  const std::string path = SERVER_DATA "/clans.json";
  auto clans = Json::parse(Files::read(path).value_or(""));
  if (!clans) throw std::runtime_error(path + " can't be read");
  return *clans;
}

// As against people: whoever knows more wins more often. Returns the right answers of the best game.
int play(World& world, Clan& clan, int games, int skill, Luck& luck) {
  int most = 0;
  for (int i = 0; i < games; ++i) {
    // Four of a hundred are tied. Of the others a skill of 60 wins 20 + 60 / 2 = 50 in a hundred,
    // so 48 percent of all games.
    const bool tied = luck.inHundred(4), won = !tied && luck.inHundred(20 + skill / 2);
    // The skill's share of a perfect game, up to 10 more or less. The clamp ends one short of
    // perfect, so no game played here is a perfect one.
    const int correct =
        std::clamp(kPerfectClanGame * skill / 100 + luck.below(21) - 10, 0, kPerfectClanGame - 1);
    countGame(world, clan, tied ? Outcome::Tied : won ? Outcome::Won : Outcome::Lost, correct);
    most = std::max(most, correct);
  }
  return most;
}

// Players without a clan who have come far enough, the best first.
class Free {
 public:
  // The query runs once, so whoever is taken for one clan has to leave the list. Its order by
  // level is what lets take() find the limit with partition_point.
  Free(World& world, Edition edition)
      : people_(
            world.rows("SELECT id, level, score, skill FROM players WHERE bot AND edition = ? AND NOT clan "
                       "AND level >= ? ORDER BY level DESC, id",
                       {static_cast<int>(edition), kClanLevel})) {}

  // So many at the most, as they come, the highest score first.
  std::vector<Json> take(int count, int level, Luck& luck) {
    std::vector<Json> taken;
    for (; count > 0; --count) {
      // Those who have the level stand at the front, so a draw below their count always hits one.
      // When none is left, the clan gets fewer than asked for.
      const auto fit = std::ranges::partition_point(
          people_, [&](const Json& one) { return one["level"].toInt() >= level; });
      if (fit == people_.begin()) break;
      const auto chosen = people_.begin() + luck.below(static_cast<int>(fit - people_.begin()));
      taken.push_back(*chosen);
      people_.erase(chosen);
    }
    // The first of them becomes the owner, in found() and enter() alike.
    std::ranges::sort(taken, std::greater(), [](const Json& one) { return one["score"].toInt(); });
    return taken;
  }

 private:
  std::vector<Json> people_;
};

// Of five members one is an admin, and each has some tickets left.
void enter(World& world, const Clan& clan, const std::vector<Json>& members, Luck& luck) {
  // Writes all members in one statement and not through setClan(), so no broker is told here.
  constexpr const char* kEnter =
      "UPDATE players SET clan = ?, clan_role = value ->> 1, tickets = value ->> 2 FROM json_each(?) "
      "WHERE players.id = value ->> 0";
  Json rows = Json::array();
  // Twelve members make 12 / 5 = 2 admins: the first is the owner, the next two are admins and the
  // other nine plain members. Fewer than five have no admin.
  const size_t admins = members.size() / 5;
  for (size_t i = 0; i < members.size(); ++i) {
    const auto role = !i ? ClanRole::Owner : i <= admins ? ClanRole::Admin : ClanRole::Member;
    rows.add(Json::array({members[i]["id"], static_cast<int>(role), luck.below(4)}));
  }
  world.run(kEnter, {clan.id, rows.dump()});
}

// What they have given this week so far, as the feed tells it, and in all before.
void give(World& world, const Clan& clan, const std::vector<Json>& members, Luck& luck) {
  constexpr int kGiving = 40;  // of a hundred
  constexpr const char* kTold =
      "INSERT INTO clan_feed (clan, type, entry) SELECT ?, ?, value FROM json_each(?) ORDER BY value ->> "
      "'created_at'";
  // The time since the week began. If it ends in two days, five of its seven have passed, and the
  // gifts below fall within those five.
  const auto thisWeek = static_cast<int>(now() - endOf(Period::Week) + kWeek);
  std::vector<Json> given, ever;
  Json told = Json::array();
  for (const auto& member : members) {
    const int coins = kDonationStep * (1 + luck.below(4));
    // One to twenty times this week's coins, so the sum of all time is never the smaller one.
    ever.push_back(Json::array({member["id"], coins * (1 + luck.below(20))}));
    if (!luck.inHundred(kGiving)) continue;
    given.push_back(Json::array({member["id"], coins}));
    told.add(Json::object({{"clan_member", member["id"]},
                           {"amount", coins},
                           {"created_at", now() - luck.below(thisWeek + 1)}}));
  }
  for (int64_t board : {int64_t{0}, clan.id}) addScores(world, donationBoard(board), Period::Week, given);
  addScores(world, donationBoard(clan.id), Period::Ever, ever);
  world.run(kTold, {clan.id, static_cast<int>(Event::CLAN_USER_DONATE), told.dump()});
}

// Each member has played in some of the games that the clan has won.
void honour(World& world, const Clan& clan, const std::vector<Json>& members) {
  constexpr const char* kAward =
      "INSERT INTO awards SELECT value ->> 0, ?, 'clan ' || ? || ' win ' || (value ->> 1) FROM json_each(?)";
  // A Luck of its own, seeded with the clan, leaves the caller's draws as they are.
  Luck luck(clan.id);
  Json earned = Json::array();
  // Each gets the wins from a random one up to the last: with 10 won, a draw of 7 gives awards for
  // 7, 8 and 9, and a draw of 10 gives none.
  for (const auto& member : members)
    for (int game = luck.below(clan.won + 1); game < clan.won; ++game)
      earned.add(Json::array({member["id"], game}));
  world.run(kAward, {static_cast<int>(Award::ClanVictory), clan.id, earned.dump()});
}

void advertiseSomewhere(World& world, const Clan& clan, Luck& luck) {
  constexpr int kAdvertising = 60;  // of a hundred
  const auto offered = world.questions.offered(clan.edition);
  // Drawn before the odds and the test for an advert, so each call takes two draws whatever comes
  // of them. At least one category must be offered.
  const int category = offered[static_cast<size_t>(luck.below(static_cast<int>(offered.size())))];
  if (luck.inHundred(kAdvertising) && !advertises(world, clan)) advertise(world, clan, category);
}

void found(World& world, Edition edition, const Json& plan, Free& free, Luck& luck) {
  const auto members = free.take(plan["members"].toInt(), plan["level"].toInt(), luck);
  // Also keeps the average below from dividing by 0. The title stays unknown, so the next
  // settleClans() tries this plan again.
  if (members.empty()) return;
  int skill = 0;
  for (const auto& member : members) skill += member["skill"].toInt();
  const int games = plan["games"].toInt();
  // The founding lies back as if two games were played a week: nine games make 1 + 9 / 2 = 5
  // weeks.
  Clan clan{.title = plan["title"].toText(),
            .description = plan["description"].toText(),
            .edition = edition,
            .open = plan["open"].toBool(),
            .minLevel = plan["level"].toInt(),
            .owner = members[0]["id"].toInt64(),
            .size = static_cast<int>(members.size()),
            .coins = kDonationStep * luck.below(40),
            .foundedAt = now() - (1 + games / 2) * kWeek,
            .updatedAt = now()};
  // Played before add(), so that the clan comes into the world with its results; noteMostAnswers()
  // waits until it's there.
  const int most = play(world, clan, games, skill / clan.size, luck);
  const auto& founded = world.add(clan);
  noteMostAnswers(world, founded, most);
  enter(world, founded, members, luck);
  give(world, founded, members, luck);
  honour(world, founded, members);
  advertiseSomewhere(world, founded, luck);
}

}  // namespace

void settleClans(World& world) {
  const auto clans = readClans();
  for (auto edition : {Edition::Arabic, Edition::Persian, Edition::English}) {
    // Titles that exist, those of ended clans too, aren't founded again, so a further run adds
    // only what is new.
    std::set<std::string> known;
    for (const auto& row :
         world.rows("SELECT title FROM clans WHERE edition = ?", {static_cast<int>(edition)}))
      known.insert(row["title"].toText());
    Luck luck(static_cast<int64_t>(edition));
    std::optional<Free> free;
    for (const auto& plan : clans[nameOf(edition)].items()) {
      if (known.contains(plan["title"].toText())) continue;
      if (!free) free.emplace(world, edition);
      found(world, edition, plan, *free, luck);
    }
  }
}

void fillClan(World& world, Clan& clan, int members) {
  // MIN caps the level at what the clan wants: for 10, levels of 30, 12 and 8 sort as 10, 10 and
  // 8. Those who reach it come by id, and lower ones only when they run out.
  constexpr const char* kFree =
      "SELECT id FROM players WHERE bot AND edition = ? AND NOT clan ORDER BY MIN(level, ?) DESC, id LIMIT ?";
  // A negative LIMIT means no limit in SQLite, so a clan that has enough members needs the 0.
  const int missing = std::max(0, members - clan.size);
  for (const auto& row : world.rows(kFree, {static_cast<int>(clan.edition), clan.minLevel, missing}))
    enterClan(world, world.player(row["id"].toInt64()), clan);
}

void letClansGoOn(World& world) {
  constexpr int kPlaying = 30, kGiving = 20;  // of a hundred
  constexpr const char* kMembers = "SELECT id, skill FROM players WHERE clan = ?";
  constexpr const char* kOwn =
      "SELECT id FROM clans WHERE size AND NOT EXISTS (SELECT 1 FROM players WHERE clan = clans.id AND NOT "
      "bot)";
  Luck luck(number(Period::Day));
  for (const auto& row : world.rows(kOwn)) {
    auto& clan = world.clan(row["id"].toInt64());
    const auto members = world.rows(kMembers, {clan.id});
    if (clan.size >= kClanGameMembers && luck.inHundred(kPlaying))
      play(world, clan, 1, members[0]["skill"].toInt(), luck);
    // donate() throws when the day's limit or the player's coins don't suffice, so canDonate()
    // goes before it.
    for (const auto& member : members)
      if (auto& player = world.player(member["id"].toInt64());
          luck.inHundred(kGiving) && canDonate(world, player, kDonationStep))
        donate(world, player, kDonationStep);
    advertiseSomewhere(world, clan, luck);
  }
}

}  // namespace velmora::server
