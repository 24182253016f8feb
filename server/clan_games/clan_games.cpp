/*
 * Runs a game between clans from the search for an opponent to its end. A clan's seeksSince and
 * game say where it stands: seekGame sets the first, and begin clears it and sets the second on
 * both clans. Members then take rounds and play them, and each such step ends in planNext, which
 * works out when the game next needs attention. goOn does what is due at that time and finishes
 * the game when all is played or its time is up.
 */
#include "server/clan_games/clan_games.h"

#include <algorithm>

#include "core/clock.h"
#include "server/chance.h"
#include "server/clan_games/clan_game_people.h"
#include "server/clan_games/clan_game_result.h"
#include "server/clan_games/clan_game_view.h"
#include "server/clans/clans.h"
#include "server/clans/own_clans.h"
#include "server/due.h"
#include "server/players/people.h"
#include "server/questions/asking.h"

namespace velmora::server {

namespace {

constexpr Phrase kSeeking{"عشيرتك تبحث عن منافس بالفعل.",
                          "گروه شما همین حالا دنبال حریف می‌گردد.",
                          "Your clan is already looking for an opponent."};
constexpr Phrase kPlaying{"عشيرتك تلعب مباراة الآن. انتظر حتى تنتهي.",
                          "گروه شما الان در حال بازی است. تا پایان آن صبر کنید.",
                          "Your clan is already playing. Please wait until that game is over."};
// The number is written out in each language, so a change of kClanGameMembers must be carried into
// these texts.
constexpr Phrase kTooFewMembers{"تحتاج العشيرة إلى 10 أعضاء على الأقل لتلعب.",
                                "گروه برای بازی دست‌کم 10 عضو لازم دارد.",
                                "A clan needs at least 10 members to play."};
constexpr Phrase kNobodyPlays{
    "لا أحد من المشاركين لديه تذكرة. تبرعوا للعشيرة أولا.",
    "هیچ شرکت‌کننده‌ای بلیت ندارد. اول به گروه سکه بدهید.",
    "Nobody who takes part has a ticket. Give the clan some coins first."};
// The price is written out here as well and must go along with kClanGameEntry.
constexpr Phrase kPoor{
    "عملات العشيرة لا تكفي. تكلف المباراة 50 عملة لكل مشارك لديه تذكرة.",
    "سکه‌های گروه کم است. هر بازیکن بلیت‌دار 50 سکه هزینه "
    "دارد.",
    "The clan has too few coins. A game costs 50 for each member who takes part and has a ticket."};

constexpr Phrase kNoClanGame{"عشيرتك لا تلعب أي مباراة الآن.",
                             "گروه شما الان بازی‌ای ندارد.",
                             "Your clan isn't playing a game right now."};
constexpr Phrase kAllYours{
    "لعبت كل جولاتك في هذه المباراة.",
    "همهٔ دورهای خود را در این بازی انجام داده‌اید.",
    "You've played all your rounds of this game."};
constexpr Phrase kNoTicket{"تحتاج إلى تذكرة. تبرع لعشيرتك لتحصل على واحدة.",
                           "بلیت ندارید. با اهدای سکه به گروه بلیت بگیرید.",
                           "You need a ticket. Give your clan some coins to get one."};
constexpr Phrase kAllTaken{"لم تبق جولة متاحة في هذه المباراة.", "دور آزادی در این بازی نمانده است.",
                           "No free round is left in this game."};
constexpr Phrase kTaken{"سبقك عضو آخر إلى هذه الجولة. اختر جولة أخرى.",
                        "عضو دیگری زودتر این دور را برداشت. دور دیگری انتخاب کنید.",
                        "Another member has taken this round. Please choose another one."};
constexpr Phrase kPlayed{"لعبت هذه الجولة بالفعل.", "این دور را قبلا بازی کرده‌اید.",
                         "You've already played this round."};

// Members without a ticket, or who don't take part, cost nothing. At the 50 coins that kPoor
// names, a clan of 12 with 7 who count pays 350.
int costOf(World& world, const Clan& clan) {
  constexpr const char* kPlayers =
      "SELECT COUNT(*) AS players FROM players WHERE clan = ? AND plays_for_clan AND tickets > 0";
  return kClanGameEntry * world.row(kPlayers, {clan.id})["players"].toInt();
}

// The player's clan must be one of the game's two, as the side is used as an index.
const Phrase* whyNoRound(const ClanGame& game, const Player& player) {
  const auto side = static_cast<size_t>(game.sideOf(player.clan));
  const int played = game.roundsOf(player.id);
  // New rounds end at endsAt, even if openUntil keeps the game running longer for rounds already
  // begun.
  if (!game.running() || game.endsAt <= now()) return &phrases::kGameOver;
  if (played >= kClanRoundsEach) return &kAllYours;
  // A ticket is needed for the first round only, since takeRound takes one for the whole game.
  if (!played && player.tickets < 1) return &kNoTicket;
  // Only the player's own side counts: a round that the other clan has taken is still free here.
  const auto free = [&](const ClanRound& round) { return !round.sides[side].player; };
  return std::ranges::any_of(game.rounds, free) ? nullptr : &kAllTaken;
}

// Each category once before any comes again.
void begin(World& world, Clan& one, Clan& other) {
  // The list must not be empty, as the rounds go through it by remainder. With 4 shuffled
  // categories, the fifth round has the first one again.
  auto categories = world.questions.offered(one.edition);
  mix(categories, chance);
  ClanGame game{.edition = one.edition,
                .clans = {one.id, other.id},
                .createdAt = now(),
                .updatedAt = now(),
                .endsAt = now() + kClanGameSeconds,
                .openUntil = now() + kClanGameSeconds};
  for (size_t i = 0; i < kClanGameRounds; ++i)
    game.rounds.push_back({.category = categories[i % categories.size()]});
  // The game is stored before the clans are changed, because they refer to it by the id of the
  // stored one.
  auto& begun = world.add(std::move(game));
  for (auto* clan : {&one, &other}) {
    clan->seeksSince = 0;
    clan->game = begun.id;
    // A time of 0 means that nothing is due, which ends the search for one of the server's own
    // clans.
    plan(world, Due::ClanOpponent, clan->id, 0);
  }
  tellClans(world, begun, Event::Clan_GAME_FOUND, Event::Clan_GAME_FOUND, Json::object());
  letMembersPlay(world, begun);
}

// Ten of the category, from easy to hard, that the player hasn't met lately.
std::vector<int64_t> pickQuestions(World& world, const ClanGame& game, int category, const Player& player) {
  // The list starts with the questions of all rounds so far, so that none comes twice in a game.
  // Only those added after them are returned.
  std::vector<int64_t> asked;
  for (const auto& round : game.rounds)
    asked.insert(asked.end(), round.questions.begin(), round.questions.end());
  const auto before = static_cast<std::ptrdiff_t>(asked.size());
  // With ten questions the level is 1 for the first four, 2 for the next three and 3 for the last
  // three. Where pickQuestion finds none, the round gets fewer questions.
  for (int i = 0; i < kClanRoundQuestions; ++i)
    if (const auto id = pickQuestion(world, category, 1 + i * 3 / kClanRoundQuestions, asked, player.id))
      asked.push_back(*id);
  return {asked.begin() + before, asked.end()};
}

}  // namespace

const Phrase* whyNoGame(World& world, const Clan& clan) {
  if (clan.seeksSince) return &kSeeking;
  if (clan.game) return &kPlaying;
  if (clan.size < kClanGameMembers) return &kTooFewMembers;
  const int cost = costOf(world, clan);
  // A cost of 0 needs its own check, as a clan without any coins could pay it and would begin a
  // game that nobody can play.
  return !cost ? &kNobodyPlays : clan.coins < cost ? &kPoor : nullptr;
}

const Phrase* whyNoRound(World& world, const Player& player) {
  const auto* game = gameOfClan(world, player.clan);
  return game ? whyNoRound(*game, player) : &kNoClanGame;
}

void seekGame(World& world, const Player& leader) {
  // The clan that has waited longest comes first. It paid when it began its own search, so nothing
  // more is taken from it.
  constexpr const char* kWaiting =
      "SELECT id FROM clans WHERE seeks_since AND size AND edition = ? AND id != ? ORDER BY seeks_since";
  auto& clan = clanLedBy(world, leader);
  if (const auto* reason = whyNoGame(world, clan)) throw Refusal(*reason);
  clan.coins -= costOf(world, clan);
  clan.seeksSince = now();
  tellSearch(world, clan, leader);
  const auto waiting = world.row(kWaiting, {static_cast<int>(clan.edition), clan.id});
  if (waiting.isNull()) return planSearch(world, clan);
  begin(world, world.clan(waiting["id"].toInt64()), clan);
}

void planSearch(World& world, const Clan& clan) {
  const int pause = pauseOfPeople(world, 15'000 + chance(30'000));
  // With the switch off nothing is planned, and the clan waits until another leader's search finds
  // it.
  plan(world, Due::ClanOpponent, clan.id, world.switches.opponents ? Clock::unixMilliseconds() + pause : 0);
}

// One that doesn't play yet, if there is any. Only where none of the people would notice does a clan hold
// several games at a time, or get the members that it lacks.
void findOpponent(World& world, Clan& clan) {
  // Clans with enough members come first, among them those without a game, and chance decides
  // between equals. A clan that is too small or already playing qualifies only if all its members
  // are the server's own.
  constexpr const char* kOwn =
      "SELECT clans.id FROM clans JOIN players AS owners ON owners.id = owner AND owners.bot "
      "WHERE clans.edition = ?1 AND clans.id != ?2 AND size AND NOT seeks_since AND ((size >= ?3 AND NOT "
      "game) "
      "OR NOT EXISTS (SELECT 1 FROM players WHERE clan = clans.id AND NOT bot)) "
      "ORDER BY size < ?3, game != 0, RANDOM() LIMIT 1";
  // The search may be over, or the clan empty, by the time this is due.
  if (!clan.seeksSince || !clan.size) return;
  const auto found = world.row(kOwn, {static_cast<int>(clan.edition), clan.id, kClanGameMembers});
  if (found.isNull()) return planSearch(world, clan);
  auto& other = world.clan(found["id"].toInt64());
  // The clan is filled before its cost is worked out, so that the new members can count. It pays
  // what it has, down to 0, and is never turned away for being poor.
  fillClan(world, other, kClanGameMembers);
  other.coins = std::max(0, other.coins - costOf(world, other));
  begin(world, clan, other);
}

ClanGame* gameOfClan(World& world, int64_t clan) {
  const auto game = clan ? world.clan(clan).game : 0;
  return game ? &world.clanGame(game) : nullptr;
}

std::vector<int64_t> gamesOf(World& world, const Clan& clan) {
  constexpr const char* kLatest =
      "SELECT id FROM clan_games WHERE clan = ?1 OR other = ?1 ORDER BY id DESC LIMIT 20";
  std::vector<int64_t> ids;
  for (const auto& row : world.rows(kLatest, {clan.id})) ids.push_back(row["id"].toInt64());
  return ids;
}

void beginRound(World& world, ClanGame& game, ClanRound& round, Player& player) {
  if (!game.running()) throw Refusal(phrases::kGameOver);
  const auto& side = round.sides[static_cast<size_t>(game.sideOf(player.clan))];
  // Whoever returns to a round of their own skips whyNoRound, so they need no further ticket or
  // free round and may go on after endsAt while the game runs.
  const bool goesOn = side.player == player.id;
  if (goesOn && side.played()) throw Refusal(kPlayed);
  if (!goesOn && side.player) throw Refusal(kTaken);
  if (const auto* reason = goesOn ? nullptr : whyNoRound(game, player)) throw Refusal(*reason);
  // A round begun shortly before the end gets its full time: with 10 seconds left and 60 for a
  // round, the game stays open 50 seconds past endsAt. After endsAt nothing extends it, so coming
  // back to a round can't keep a game open forever.
  if (now() < game.endsAt) game.openUntil = std::max(game.openUntil, now() + kClanRoundSeconds);
  goesOn ? planNext(world, game) : takeRound(world, game, round, player);
}

void takeRound(World& world, ClanGame& game, ClanRound& round, Player& player) {
  // This must run before the player is entered below, or roundsOf would count this round and no
  // ticket would ever be taken.
  if (!game.roundsOf(player.id)) --player.tickets;
  // Whichever clan takes the round first has its questions picked, with that player in mind. The
  // other clan then gets the same ones.
  if (round.questions.empty()) round.questions = pickQuestions(world, game, round.category, player);
  round.sides[static_cast<size_t>(game.sideOf(player.clan))].player = player.id;
  game.updatedAt = now();
  tellBusy(world, game, round, player);
  planNext(world, game);
}

void playRound(World& world, ClanGame& game, ClanRound& round, size_t side, const std::vector<int>& choices) {
  auto& own = round.sides[side];
  own.choices = choices;
  // With this at 0, planNext no longer takes the round's time into account.
  own.playsUntil = 0;
  own.correct = 0;
  for (size_t i = 0; i < choices.size(); ++i)
    own.correct += choices[i] == world.question(round.questions[i]).correct;
  game.updatedAt = now();
  tellPlayed(world, game, round, side);
  planNext(world, game);
}

void planNext(World& world, const ClanGame& game) {
  // The game's times are in seconds, the planned ones in milliseconds. For a game that is over the
  // time is 0 and stays so, as each step below checks it first.
  int64_t at = game.running() ? game.openUntil * 1000 : 0;
  // When everything is played, the end doesn't wait for openUntil but comes kAfterReply
  // milliseconds from now.
  if (at && game.allPlayed()) at = Clock::unixMilliseconds() + kAfterReply;
  for (const auto next : game.nextRoundAt)
    if (at && next) at = std::min(at, next);
  for (const auto& round : game.rounds)
    for (const auto& side : round.sides)
      if (at && side.playsUntil) at = std::min(at, side.playsUntil);
  plan(world, Due::ClanGame, game.id, at);
}

void goOn(World& world, ClanGame& game) {
  if (!game.running()) return;
  // Members whose time has come play first, so that their rounds still count if the game ends
  // right here.
  membersPlay(world, game);
  if (game.allPlayed() || game.openUntil <= now()) finish(world, game);
  planNext(world, game);
}

}  // namespace velmora::server
