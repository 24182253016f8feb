#pragma once
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "core/cipher/payload_cipher.h"
#include "core/json.h"

using CURL = void;
struct mosquitto;

namespace velmora {

// A player's client, reduced to its requests and events.
class PlayerClient {
 public:
  using Form = std::map<std::string, std::string>;

  explicit PlayerClient(const std::string& settingsFile, const std::string& language = "ar");
  ~PlayerClient();

  // The answer's body; an empty value when the connection ended without one.
  Json post(const std::string& path, const Form& form = {});
  // What the answer says beside success; a refusal fails the test, unless it is expected at any moment.
  Json data(const std::string& path, const Form& form = {});
  std::string refusal(const std::string& path, const Form& form = {});  // its message; empty for a success
  std::string get(const std::string& address);                          // a picture's bytes
  long status() const { return status_; }                               // of the last answer

  void signUp(const std::string& chosenName = "");
  void renew();                            // the access token, which lasts an hour
  void signIn(const PlayerClient& other);  // the same account on another device
  Json load();                             // also connects to the broker

  // The "data" of the next event of this type, dropping those before it. Fails the test when none comes.
  Json event(int type);
  Json nextEvent();  // of any type, whole
  bool hears(int type, double seconds);
  void publish(const std::string& topic, const Json& message, bool retained = false);
  void waitUntilPublished();                 // the broker has passed all of it on, or refused it
  bool subscribe(const std::string& topic);  // false when the broker refuses
  void connect();
  void reconnect();
  void vanish();  // from the broker, without a farewell, as a phone whose battery is empty

  int64_t startGame();  // a match against whoever waits, or comes
  // Plays the game's current round: chooses a category when it is to be opened, gets so many answers right,
  // and sends them.
  Json playRound(int64_t game, int correct);
  // What is to be sent for it, without sending it.
  Form answersFor(const Json& round, int correct) const;
  Json game(int64_t id);  // as fetched

  // Tournaments, by their ids. LocalServer says how they go on.
  Json attend();                // enters one with a heart; as fetched
  Json tournament(int64_t id);  // as fetched, deciphered
  // Plays it to the end: so many answers are right, and take so many seconds.
  Json playTournament(int64_t id, int correct, int seconds = 60);
  Form tournamentGame(int64_t id, int correct, int seconds);  // what is to be sent for it, without sending it
  void giveUpTournament(int64_t id);

  // In clans. Players are named by their ids. What a function doesn't return is a success or fails the test.
  int64_t foundClan(const std::string& title,
                    const std::string& type = "PUBLIC");              // at level 6, for 1000 coins
  bool joinClan(int64_t clan, const std::string& source = "SEARCH");  // false: it waits for the leaders
  Json clan() { return data("/clan/load"); }
  void accept(int64_t player) { data("/clan/join/accept", {{"player_id", std::to_string(player)}}); }
  void promote(int64_t player) { data("/clan/membership/upgrade", {{"member_id", std::to_string(player)}}); }
  void remove(int64_t player) { data("/clan/kick", {{"member_id", std::to_string(player)}}); }
  void inviteToClan(int64_t player) {
    data("/clan/invitation", {{"invitee_ids", "[" + std::to_string(player) + "]"}});
  }
  void donate(int coins) { data("/clan/donate", {{"amount", std::to_string(coins)}}); }
  // Games between clans, by their ids and those of their rounds. LocalServer says how they go on.
  void seekClanGame() { data("/clan/game/random"); }  // leaders only
  Json clanGame(int64_t id) { return data("/clan/game/fetch", {{"game_id", std::to_string(id)}})["game"]; }
  Json beginClanRound(int64_t id) {  // with its questions
    return data("/clan/game/play", {{"round_id", std::to_string(id)}})["round"];
  }
  Form clanRoundAnswers(const Json& begun, int correct) const;  // what is to be sent for it
  Json playClanRound(int64_t id, int correct) {                 // from its start to its end
    return data("/clan/game/submit", clanRoundAnswers(beginClanRound(id), correct));
  }
  std::string clanTopic(int64_t clan) const { return region() + ("/clan/" + std::to_string(clan)); }
  void say(int64_t clan, const std::string& text, int64_t at = 1700000000);  // to the clan

  std::string decipher(const Json& token, const std::string& id) const {
    return cipher_.Decrypt(token.toText(), id);
  }
  std::string encipher(const std::string& text, const std::string& id) const {
    return cipher_.XorTransform(text, id);
  }

  bool mayBeRefused = false;
  int64_t id = 0;
  std::string name, accessToken, refreshToken, chatToken;

 private:
  std::optional<std::string> ask(const std::string& address);  // the answer's body, if there is one
  void take(const Json& signedIn);
  Json answersTo(const Json& questions, int correct) const;
  Json open(Json tournament) const;
  const char* region() const {
    return language_ == "fa" ? "" : language_ == "en" ? "/international" : "/international/mena";
  }
  std::string newCategory(const Json& rounds);  // of the player's language, not among those
  void disconnect();

  Json settings_;
  std::string language_, device_;
  PayloadCipher cipher_;
  CURL* web_;
  long status_ = 0;

  mosquitto* broker_ = nullptr;
  std::mutex lock_;
  std::condition_variable arrived_;
  std::deque<Json> events_;
  int connected_ = -1, subscribed_ = -1;  // what the broker said; -1: nothing yet
  int underWay_ = 0;                      // messages that the broker hasn't confirmed
};

}  // namespace velmora
