#pragma once
#include <functional>
#include <string>
#include <tuple>
#include <vector>

#include "core/cipher/payload_cipher.h"
#include "server/accounts/guesses.h"
#include "server/accounts/phone_codes.h"
#include "server/accounts/tokens.h"
#include "server/clan_games/clan_game.h"
#include "server/clans/clan.h"
#include "server/matches/game.h"
#include "server/net/events.h"
#include "server/net/outbox.h"
#include "server/players/player.h"
#include "server/questions/questions.h"
#include "server/record/record_game.h"
#include "server/refusal.h"
#include "server/shop/store_key.h"
#include "server/switches.h"
#include "server/table.h"
#include "server/tournaments/tournament.h"

namespace velmora::server {

// Everything the rules of the game work on. One thing happens at a time: whoever calls `work` holds the lock.
class World {
 public:
  struct Setup {
    std::string database;   // a file, or ":memory:"
    std::string questions;  // folder
    std::string outbox;     // folder
    std::string secret;     // signs tokens
    std::string storeKey;   // a file
    PayloadCipher::Parts cipher, videoCipher;
    std::function<void(const std::string& topic, const std::string& message)> publish;
  };
  explicit World(Setup setup);

  // Does all of it or, when it throws, nothing. Events go out once it is done.
  void work(const std::function<void()>& task);

  Player& player(int64_t id);  // throws a Refusal when there is none
  Game& game(int64_t id);
  Question& question(int64_t id);
  Tournament& tournament(int64_t id);
  RecordGame& recordGame(int64_t player);  // the latest
  Clan& clan(int64_t id);                  // also one that has ended
  ClanGame& clanGame(int64_t id);
  Player* findPlayer(int64_t id) { return players_.find(id); }
  // By name, email, phone or invitation code, read as people do: without half-spaces and capitals.
  Player* findPlayer(std::string_view column, const std::string& value);
  Player& add(Player player) { return players_.add(std::move(player)); }
  Game& add(Game game) { return games_.add(std::move(game)); }
  Question& add(Question question) { return questions_.add(std::move(question)); }
  Tournament& add(Tournament tournament) { return tournaments_.add(std::move(tournament)); }
  Clan& add(Clan clan) { return clans_.add(std::move(clan)); }
  ClanGame& add(ClanGame game) { return clanGames_.add(std::move(game)); }
  // Statements that see what the running work has changed.
  std::vector<Json> rows(std::string_view statement, const std::vector<Json>& values = {});
  Json row(std::string_view statement, const std::vector<Json>& values = {});
  int run(std::string_view statement, const std::vector<Json>& values = {});

  void send(const Player& to, Event event, Json data);
  void publish(const std::string& topic, const Json& message);  // as events, once the work is done
  // To a "player" or a "clan": each of their phones hears in its own language, on the topic for that. `heard`
  // names the one where it has been said already.
  void publishTo(const char* kind, int64_t id, const Json& message, std::string_view heard = "");

  const Questions questions;
  const PayloadCipher cipher;
  const PayloadCipher videoCipher;  // of reports about watched videos
  const StoreKey storeKey;
  Tokens tokens;
  Outbox outbox;
  PhoneCodes codes;
  Guesses guesses;
  Switches switches;
  Json config;           // what all clients read at each load
  std::string pictures;  // address under which the questions' pictures are served
  std::string pages;     // and that of the web pages

 private:
  void startClock();
  void fillQuestions();
  void flush();
  void forget();

  Database database_;
  Table<Player> players_;
  Table<Game> games_;
  Table<Question> questions_;
  Table<RecordGame> recordGames_;
  Table<Tournament> tournaments_;
  Table<Clan> clans_;
  Table<ClanGame> clanGames_;
  auto tables() {  // all of them
    return std::tie(players_, games_, questions_, recordGames_, tournaments_, clans_, clanGames_);
  }
  std::function<void(const std::string&, const std::string&)> publish_;
  std::vector<std::pair<std::string, std::string>> events_;  // topic and message
};

std::string withoutHalfSpaces(std::string text);
int64_t now();  // Unix seconds
constexpr int64_t kDay = 86400, kWeek = 7 * kDay;

}  // namespace velmora::server
