/*
 * Makes the server's own players act like members of clans, by plans that come due later. Requests
 * and invitations are planned by expectAnswer and considerInvitation and settled by answerRequest
 * and answerInvitation, which read the row again because things may have changed in between. For
 * clans with people in them, lookIn plans the first visit and goOn plans its own successor before
 * it acts. On a visit somebody may join or ask to, give coins, write a message or seek a game.
 */
#include "server/clans/clan_people.h"

#include "core/clock.h"
#include "server/chance.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/clan_adverts.h"
#include "server/clans/clans.h"
#include "server/clans/donations.h"
#include "server/client_config.h"
#include "server/due.h"
#include "server/players/people.h"

namespace velmora::server {

namespace {

// Plans are timed in milliseconds, whereas now() and the times in the feed are in seconds.
constexpr int kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute;
constexpr int kPause = 2 * kHour;  // at least, between visits to a clan that needs nobody

// From `least` up to just below `most`, counted from now.
int64_t within(int least, int most) { return Clock::unixMilliseconds() + least + chance(most - least); }

// Between 20 seconds and just under two minutes, before pauseOfPeople has adapted it.
int64_t soon(const World& world) {
  return Clock::unixMilliseconds() + pauseOfPeople(world, 20 * kSecond + chance(100 * kSecond));
}

bool hasPeople(World& world, const Clan& clan) {
  return !world.row("SELECT 1 FROM players WHERE clan = ? AND NOT bot", {clan.id}).isNull();
}

// One of those that the statement finds; none when it finds none.
Player* anyOf(World& world, const char* statement, const std::vector<Json>& values) {
  // The statement has to select "id". Its rows are equally likely, so any preference must be put
  // into its ORDER BY and LIMIT.
  const auto found = world.rows(statement, values);
  if (found.empty()) return nullptr;
  return &world.player(found[static_cast<size_t>(chance(static_cast<int>(found.size())))]["id"].toInt64());
}

Player* anyMember(World& world, const Clan& clan) {
  return anyOf(world, "SELECT id FROM players WHERE clan = ? AND bot", {clan.id});
}

// Whoever has turned the last two away, or sent them off again, wants nobody for now.
bool wantsNobody(World& world, const Clan& clan) {
  // Looks at the last two decisions about the server's own players. Somebody accepted who has left
  // again counts like somebody rejected, since what is compared is where they are today. Fewer
  // than two decisions, or a newest one older than two hours (kPause / kSecond = 7200), and the
  // clan is open to newcomers again.
  constexpr const char* kLastTwo =
      "SELECT players.clan = ?1 AS stays, entry ->> 'created_at' AS at FROM clan_feed JOIN players ON "
      "players.id = COALESCE(entry ->> 'clan_member', entry ->> 'player') "
      "WHERE clan_feed.clan = ?1 AND type IN (?2, ?3) AND bot ORDER BY clan_feed.id DESC LIMIT 2";
  const auto last = world.rows(kLastTwo, {clan.id, static_cast<int>(Event::CLAN_USER_ACCEPTED),
                                          static_cast<int>(Event::CLAN_USER_REJECTED)});
  return last.size() == 2 && !last[0]["stays"].toInt() && !last[1]["stays"].toInt() &&
         last[0]["at"].toInt64() > now() - kPause / kSecond;
}

// Players look for company of their own strength, and don't crowd out people. Once all who are free have
// found some, others leave a clan where nobody would miss them: no person, and no game.
void bringSomebody(World& world, Clan& clan) {
  constexpr int kEnough = 15, kMostAsking = 2;
  // Players without a clan sort first, then those whose level is nearest to the owner's; one of
  // the best five is drawn. Members of this clan can't turn up, because goOn comes here just for
  // clans with people in them, and a clan with a person in it gives nobody away.
  constexpr const char* kLooking =
      "SELECT id FROM players WHERE bot AND edition = ? AND level >= ? AND id NOT IN "
      "(SELECT entry ->> 'player' FROM clan_feed WHERE type = 18) AND (NOT clan OR (clan_role = 1 AND "
      "EXISTS (SELECT 1 FROM clans WHERE id = players.clan AND NOT game) AND "
      "NOT EXISTS (SELECT 1 FROM players AS people WHERE clan = players.clan AND NOT bot))) "
      "ORDER BY clan != 0, ABS(level - ?) LIMIT 5";
  constexpr const char* kAsking = "SELECT COUNT(*) AS players FROM clan_feed WHERE type = 18 AND clan = ?";
  auto* player =
      anyOf(world, kLooking, {static_cast<int>(clan.edition), clan.minLevel, world.player(clan.owner).level});
  // Once 15 are in, the server's players stop coming, which leaves the remaining places to people.
  if (!player || clan.size >= kEnough || wantsNobody(world, clan)) return;
  // In a closed clan requests wait for a leader, so no more are added while two are open, whoever
  // made them.
  if (!clan.open && world.row(kAsking, {clan.id})["players"].toInt() >= kMostAsking) return;
  // The old clan has to be left before the new one is entered or asked.
  if (player->clan) leaveClan(world, *player);
  if (clan.open)
    enterClan(world, *player, clan);
  else
    askToJoin(world, *player, clan,
              advertises(world, clan) ? JoinRequestSource::ADVERTISE : JoinRequestSource::SEARCH);
}

void giveSomething(World& world, Player& member) {
  // One, two or three steps.
  const int coins = kDonationStep * (1 + chance(3));
  if (canDonate(world, member, coins)) donate(world, member, coins);
}

// As any member does, so that it is heard and kept in the same way. One thing after the other, so that nobody
// repeats what has just been said.
void saySomething(World& world, const Clan& clan, const Player& member) {
  static constexpr Phrase kWords[] = {
      {"مرحبا بالجميع!", "سلام به همگی!", "Hello everyone!"},
      {"من يلعب اليوم؟", "امروز کی بازی می‌کند؟", "Who's playing today?"},
      {"بالتوفيق للجميع!", "موفق باشید!", "Good luck, everyone!"},
      {"أي فئة تحبونها أكثر؟", "کدام موضوع را بیشتر دوست دارید؟", "Which category do you like best?"},
      {"لنجمع التذاكر للمباراة القادمة.", "برای بازی بعدی بلیت جمع کنیم.",
       "Let's collect tickets for the next game."},
      {"أين أنتم يا أبطال؟", "قهرمان‌ها کجا هستید؟", "Where are you, champions?"}};
  constexpr const char* kSaid = "SELECT COUNT(*) AS messages FROM clan_feed WHERE type = 103 AND clan = ?";
  // The number of messages kept so far chooses the words: after 9 messages, 9 % 7 = 2 gives the
  // third phrase. Messages of people count too, so the sequence may skip some.
  const auto said = static_cast<size_t>(world.row(kSaid, {clan.id})["messages"].toInt());
  const std::string text = kWords[said % std::size(kWords)].in(clan.edition);
  // It has no "id", because keepClanMessage takes a message with one as passed on already and
  // wouldn't keep it.
  world.publish(topicOf(clan.edition, "clan", clan.id),
                Json::object({{"recipient", clan.id},
                              {"type", static_cast<int>(Event::CLAN_MESSAGE)},
                              {"message", Json::object({{"text", text}})},
                              {"timestamp", now()},
                              {"content", text},
                              {"sender", member.id}}));
}

}  // namespace

void expectAnswer(World& world, const Clan& clan, int64_t request) {
  // When a person owns the clan nothing is planned, and the request waits for a leader.
  if (world.player(clan.owner).bot) plan(world, Due::ClanRequest, request, soon(world));
}

// They take whoever is no weaker than their weakest.
void answerRequest(World& world, int64_t request) {
  const auto asked = world.row(
      "SELECT clan, entry ->> 'player' AS player FROM clan_feed WHERE type = 18 AND id = ?", {request});
  // The request may have been answered or withdrawn since it was planned; then there is nothing
  // left to do.
  if (asked.isNull() || !world.switches.opponents) return;
  const auto& clan = world.clan(asked["clan"].toInt64());
  const auto& owner = world.player(clan.owner);
  auto& player = world.player(asked["player"].toInt64());
  if (!owner.bot) return;  // a person decides since
  const int weakest =
      world.row("SELECT MIN(level) AS level FROM players WHERE clan = ?", {clan.id})["level"].toInt();
  // Equal strength is enough: where the lowest level is 7, a player of level 7 gets in. The places
  // are counted now, as the clan may have filled up since the request.
  const bool welcome = player.level >= weakest && clan.size < kClanPlaces;
  if (welcome)
    letIn(world, owner, player);
  else
    turnAway(world, owner, player);
}

void considerInvitation(World& world, int64_t invitation) {
  plan(world, Due::ClanInvitation, invitation, soon(world));
}

// They follow whoever has come as far as they have.
void answerInvitation(World& world, int64_t invitation) {
  const auto asked =
      world.row("SELECT player, clan, inviter FROM clan_invitations WHERE id = ?", {invitation});
  if (asked.isNull() || !world.switches.opponents) return;
  auto& player = world.player(asked["player"].toInt64());
  auto& clan = world.clan(asked["clan"].toInt64());
  // An inviter of the same level is enough. A full clan is refused like a weaker inviter, so the
  // invitation gets an answer either way.
  const bool follows = world.player(asked["inviter"].toInt64()).level >= player.level;
  if (follows && clan.size < kClanPlaces)
    enterClan(world, player, clan);
  else
    refuseClan(world, player, clan.id);
}

void lookIn(World& world, const Clan& clan) {
  plan(world, Due::Clan, clan.id, within(3 * kMinute, 8 * kMinute));
}

void goOn(World& world, Clan& clan) {
  // Without people the chain of visits ends here, and it takes another lookIn to begin it again.
  if (!clan.size || !hasPeople(world, clan)) return;
  // The next visit, two to six hours away, is planned before the switch is checked, so visits go
  // on by themselves once opponents are switched back on.
  plan(world, Due::Clan, clan.id, within(kPause, 3 * kPause));
  if (!world.switches.opponents) return;
  bringSomebody(world, clan);
  if (auto* member = anyMember(world, clan)) giveSomething(world, *member);
  // Drawn anew, so the one who speaks need not be the one who gave.
  if (const auto* member = anyMember(world, clan)) saySomething(world, clan, *member);
  if (const auto& owner = world.player(clan.owner); owner.bot && !whyNoGame(world, clan))
    seekGame(world, owner);
}

}  // namespace velmora::server
