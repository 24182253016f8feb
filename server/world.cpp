#include "server/world.h"

#include <algorithm>

#include "core/clock.h"
#include "core/text/text.h"
#include "server/former_versions.h"
#include "server/players/name_search.h"

namespace velmora::server {

namespace {

std::string plain(std::string_view column) {
  return "replace(" + std::string(column) + ", char(0x200C), '')";
}

constexpr const char* kTables[] = {
    "CREATE TABLE IF NOT EXISTS answered (player, question, category, correct, at)",
    // Whoever asks has the other as a friend at once; the other has to agree.
    "CREATE TABLE IF NOT EXISTS friends (player, friend, at, PRIMARY KEY (player, friend))",
    "CREATE TABLE IF NOT EXISTS blocks (player, blocked, PRIMARY KEY (player, blocked))",
    "CREATE TABLE IF NOT EXISTS messages (id INTEGER PRIMARY KEY AUTOINCREMENT, sender, recipient, text, at, "
    "seen DEFAULT 0, sender_erased DEFAULT 0, recipient_erased DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS clan_feed (id INTEGER PRIMARY KEY AUTOINCREMENT, clan, type, entry)",
    "CREATE TABLE IF NOT EXISTS clan_invitations (id INTEGER PRIMARY KEY AUTOINCREMENT, player, clan, "
    "inviter, at, UNIQUE (player, clan))",
    "CREATE TABLE IF NOT EXISTS clan_adverts (id INTEGER PRIMARY KEY AUTOINCREMENT, clan, category, "
    "created_at, expires_at)",
    "CREATE TABLE IF NOT EXISTS avatar_parts (player, part, PRIMARY KEY (player, part))",
    "CREATE TABLE IF NOT EXISTS reports (player, kind, subject, reason, at)",
    "CREATE TABLE IF NOT EXISTS outcomes (player, request, outcome, at, PRIMARY KEY (player, request))",
    // Payments that a client has opened, and packages that players got for money, each receipt only once, or
    // for coins.
    "CREATE TABLE IF NOT EXISTS payments (id PRIMARY KEY, player, package, at)",
    "CREATE TABLE IF NOT EXISTS purchases (player, package, receipt UNIQUE, at)",
    "CREATE TABLE IF NOT EXISTS rewarded_contacts (player, kind, contact COLLATE NOCASE, "
    "PRIMARY KEY (player, kind), UNIQUE (kind, contact))",
    "CREATE TABLE IF NOT EXISTS gift_codes (player, code, PRIMARY KEY (player, code))",
    // What the phone's store has sold to somebody's device.
    "CREATE TABLE IF NOT EXISTS store_purchases (token PRIMARY KEY, account, product, open, at)",
    // Those on which somebody has signed in.
    "CREATE TABLE IF NOT EXISTS devices (player, device, PRIMARY KEY (player, device))",
    "CREATE TABLE IF NOT EXISTS scores (board, period, number, id, score, "
    "PRIMARY KEY (board, period, number, id)) WITHOUT ROWID",
    // Each is earned on an occasion, such as "week 2970 fa", and on none twice.
    "CREATE TABLE IF NOT EXISTS awards (player, award, occasion, PRIMARY KEY (player, award, occasion)) "
    "WITHOUT ROWID",
    // The best scores of record mode, and who has led a board from when until when.
    "CREATE TABLE IF NOT EXISTS records (board, period, number, id, score, at, "
    "PRIMARY KEY (board, period, number, id)) WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS record_leads (board, id, since, until)",
    "CREATE TABLE IF NOT EXISTS record_hours (edition PRIMARY KEY, hour)",
    // In whose list a tournament stands.
    "CREATE TABLE IF NOT EXISTS tournament_lists (player, tournament, PRIMARY KEY (player, tournament)) "
    "WITHOUT ROWID",
    "CREATE TABLE IF NOT EXISTS inbox (id INTEGER PRIMARY KEY AUTOINCREMENT, player, type, data, at)",
    // Whom a player's question was given to for review, and what came of it.
    "CREATE TABLE IF NOT EXISTS reviews (player, question, verdict, reason, answered, PRIMARY KEY (player, "
    "question))",
    "CREATE TABLE IF NOT EXISTS due (kind, id, at, PRIMARY KEY (kind, id))",
    // One row, in milliseconds: when something was stored last, and how far that was ahead of the device's
    // clock.
    "CREATE TABLE IF NOT EXISTS clock (id INTEGER PRIMARY KEY, at, ahead DEFAULT 0)",
};

// However many games and players there have been, a request looks only at those that it is about. An index
// with a condition serves only statements that have the same one.
constexpr const char* kIndexes[] = {
    "answered_when ON answered (player, question, at)",
    "games_of_player ON games (player, phase)",
    "games_of_opponent ON games (opponent, phase)",
    "games_phase ON games (phase)",
    "purchases_by ON purchases (player, package)",
    "store_purchases_open ON store_purchases (account) WHERE open",
    "players_online ON players (edition, seen_at)",
    "players_opponents ON players (edition) WHERE bot",
    "players_clan ON players (clan)",
    "players_invited ON players (invited_by) WHERE invited_by",
    "players_score ON players (edition, score)",
    "players_level ON players (edition, level)",
    "players_trophies ON players (edition, trophies)",
    "players_writing_score ON players (edition, writing_score)",
    "questions_source ON questions (source)",
    "questions_writer ON questions (writer) WHERE writer",
    "reviews_of ON reviews (question)",
    "clans_score ON clans (edition, score)",
    "clan_feed_of ON clan_feed (clan)",
    "clan_games_of ON clan_games (clan)",
    "clan_games_of_other ON clan_games (other)",
    "clan_requests ON clan_feed (entry ->> 'player') WHERE type = 18",
    "records_best ON records (board, period, number, score DESC, at, id)",
    "record_leads_of ON record_leads (board, id)",
    "scores_best ON scores (board, period, number, score)",
    "inbox_of ON inbox (player)",
    "friends_of ON friends (friend)",
    "blocks_of ON blocks (blocked)",
    "messages_between ON messages (sender, recipient)",
    "messages_unseen ON messages (recipient) WHERE NOT seen",
    "tournaments_phase ON tournaments (phase)",
    "due_at ON due (at)",
};

}  // namespace

std::string withoutHalfSpaces(std::string text) {
  replaceAll(text, "\u200C", "");
  return text;
}
int64_t now() { return Clock::unixSeconds(); }

World::World(Setup setup)
    : questions(setup.questions),
      cipher(std::move(setup.cipher)),
      videoCipher(std::move(setup.videoCipher)),
      storeKey(setup.storeKey),
      tokens(std::move(setup.secret)),
      outbox(std::move(setup.outbox)),
      database_(setup.database),
      players_(database_),
      games_(database_),
      questions_(database_),
      recordGames_(database_),
      tournaments_(database_),
      clans_(database_),
      clanGames_(database_),
      publish_(std::move(setup.publish)) {
  addTables(database_, kTables);
  takeOver(database_);
  for (const std::string index : kIndexes) database_.run("CREATE INDEX IF NOT EXISTS " + index);
  for (const std::string column : {"name", "email", "phone", "invitation_code"})
    database_.run("CREATE INDEX IF NOT EXISTS players_by_" + column + " ON players (" + plain(column) +
                  " COLLATE NOCASE)");
  startClock();
  work([this] { fillQuestions(); });
  database_.run("PRAGMA synchronous = FULL");  // from here on what was confirmed outlives a power cut
}

// It never goes back, however wrong the device's clock was or is: what is planned would wait for as long.
// It stays ahead until the device's clock has caught up, and the time between two starts counts: a week at
// most, since the device's clock may have been set right meanwhile.
void World::startClock() {
  const Json stored = row("SELECT at, ahead FROM clock");
  const int64_t last = stored["at"].toInt64(0), device = Clock::deviceMilliseconds();
  const int64_t now = std::clamp(device + stored["ahead"].toInt64(0), last, last + kWeek * 1000);
  Clock::runFrom(device >= last ? device : now);
}

// What the data folder has gained since the last start, or says in other words.
void World::fillQuestions() {
  for (auto& question : questions.inFiles())
    if (auto* known = questions_.find(question.id))
      *known = std::move(question);
    else
      questions_.add(std::move(question));
  database_.run("UPDATE sqlite_sequence SET seq = MAX(seq, ?) WHERE name = 'questions'", {kLastIdOfFiles});
}

void World::work(const std::function<void()>& task) {
  events_.clear();
  database_.run("BEGIN IMMEDIATE");
  try {
    const int before = database_.changesSoFar();
    task();
    flush();
    if (database_.changesSoFar() != before)
      database_.run("INSERT OR REPLACE INTO clock VALUES (0, ?, ?)",
                    {Clock::unixMilliseconds(), Clock::unixMilliseconds() - Clock::deviceMilliseconds()});
    database_.run("COMMIT");
  } catch (...) {
    forget();
    database_.rollBack();
    throw;
  }
  forget();
  for (const auto& [topic, message] : events_) publish_(topic, message);
}

Player& World::player(int64_t id) {
  if (auto* player = players_.find(id)) return *player;
  throw Refusal(phrases::kNoSuchPlayer);
}

Game& World::game(int64_t id) {
  if (auto* game = games_.find(id)) return *game;
  throw Refusal(phrases::kNoSuchGame);
}

Question& World::question(int64_t id) {
  if (auto* question = questions_.find(id)) return *question;
  throw Refusal(phrases::kNoSuchQuestion);
}

Tournament& World::tournament(int64_t id) {
  if (auto* tournament = tournaments_.find(id)) return *tournament;
  throw Refusal(phrases::kNoSuchGame);
}

Clan& World::clan(int64_t id) {
  if (auto* clan = clans_.find(id)) return *clan;
  throw Refusal(phrases::kNoSuchClan);
}

ClanGame& World::clanGame(int64_t id) {
  if (auto* game = clanGames_.find(id)) return *game;
  throw Refusal(phrases::kNoSuchGame);
}

RecordGame& World::recordGame(int64_t player) {
  auto* game = recordGames_.find(player);
  return game ? *game : recordGames_.add({.id = player});
}

Player* World::findPlayer(std::string_view column, const std::string& value) {
  if (value.empty()) return nullptr;
  auto found = row("SELECT id FROM players WHERE " + plain(column) +
                       " COLLATE NOCASE IN (SELECT value FROM json_each(?)) ORDER BY " + std::string(column) +
                       " = ? DESC LIMIT 1",
                   {spellingsOf(value), value});
  return found.isNull() ? nullptr : players_.find(found["id"].toInt64());
}

std::vector<Json> World::rows(std::string_view statement, const std::vector<Json>& values) {
  flush();
  return database_.rows(statement, values);
}
Json World::row(std::string_view statement, const std::vector<Json>& values) {
  flush();
  return database_.row(statement, values);
}
int World::run(std::string_view statement, const std::vector<Json>& values) {
  flush();
  return database_.run(statement, values);
}

void World::send(const Player& to, Event event, Json data) {
  if (to.bot) return;
  publishTo("player", to.id, Json::object({{"type", static_cast<int>(event)}, {"data", std::move(data)}}));
}

void World::publishTo(const char* kind, int64_t id, const Json& message, std::string_view heard) {
  for (const auto edition : {Edition::Arabic, Edition::Persian, Edition::English})
    if (const auto topic = topicOf(edition, kind, id); topic != heard) publish(topic, message);
}

void World::publish(const std::string& topic, const Json& message) {
  events_.emplace_back(topic, message.dump());
}

void World::flush() {
  std::apply([](auto&... table) { (table.flush(), ...); }, tables());
}

void World::forget() {
  std::apply([](auto&... table) { (table.forget(), ...); }, tables());
}

}  // namespace velmora::server
