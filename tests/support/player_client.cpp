/*
 * Talks to the game's server in two ways: requests go out over one curl handle and are answered at
 * once, while events come in over a mosquitto connection with a thread of its own. Signing up
 * brings the tokens and the id, which load refreshes and then uses to connect to the broker. The
 * broker's callbacks write down what they hear under lock_ and signal arrived_, on which the
 * test's thread waits. The methods for games, clans and tournaments build on data, which fails the
 * test on an unexpected refusal.
 */
#include "player_client.h"

#include <curl/curl.h>
#include <gtest/gtest.h>
#include <mosquitto.h>

#include <algorithm>
#include <atomic>

#include "core/files.h"

namespace velmora {

namespace {

// Limits each wait for the broker, except in hears, which is given its own time.
constexpr auto kPatience = std::chrono::seconds(10);
// Shared by all clients of the process, so each gets another device number: the first is "101".
std::atomic<int> devices = 0;

PayloadCipher::Parts parts(const Json& settings) {
  return {settings["cipher.keyPart"].toText(), settings["cipher.saltPart"].toText(),
          settings["cipher.initText"].toText()};
}

}  // namespace

// Members are initialized in the order of their declaration, and settings_ stands before cipher_,
// so the cipher's parts come from settings that are already parsed.
PlayerClient::PlayerClient(const std::string& settingsFile, const std::string& language)
    : settings_(*Json::parse(Files::read(settingsFile).value())),
      language_(language),
      device_(std::to_string(100 + ++devices)),
      cipher_(parts(settings_)),
      web_(curl_easy_init()) {}

PlayerClient::~PlayerClient() {
  disconnect();
  curl_easy_cleanup(web_);
}

// The order matters: the loop's thread ends once the disconnect is asked for, loop_stop waits for
// that, and only then may the handle be destroyed. Without a connection nothing happens, so it may
// be called twice.
void PlayerClient::disconnect() {
  if (!broker_) return;
  mosquitto_disconnect(broker_);
  mosquitto_loop_stop(broker_, false);
  mosquitto_destroy(std::exchange(broker_, nullptr));
}

void PlayerClient::reconnect() {
  disconnect();
  // connect waits until this is no longer negative; the 0 of the former connection would end that
  // wait at once.
  connected_ = -1;
  connect();
}

void PlayerClient::vanish() {
  // With the socket cut first, the farewell that disconnect sends can't arrive, and the broker
  // publishes the will set in connect.
  shutdown(mosquitto_socket(broker_), SHUT_RDWR);
  disconnect();
}

// Sends what post or get has prepared. Options stay on the handle from one request to the next, so
// both callers set the method and the headers anew.
std::optional<std::string> PlayerClient::ask(const std::string& address) {
  std::string body;
  curl_easy_setopt(web_, CURLOPT_URL, address.c_str());
  curl_easy_setopt(web_, CURLOPT_CAINFO, settings_["tls.authorityFile"].toText().c_str());
  // An empty proxy also overrules one named in the environment.
  curl_easy_setopt(web_, CURLOPT_PROXY, "");
  curl_easy_setopt(web_, CURLOPT_NOSIGNAL, 1L);
  // Keeps curl from resolving "/../" in an address before it is sent.
  curl_easy_setopt(web_, CURLOPT_PATH_AS_IS, 1L);
  curl_easy_setopt(web_, CURLOPT_FRESH_CONNECT, 1L);  // or what gets no reply would be sent again
  curl_easy_setopt(web_, CURLOPT_WRITEDATA, &body);
  // The plus turns the lambda into a plain function pointer, which a variadic function needs.
  // Returning less than the given size would make curl abort the transfer.
  curl_easy_setopt(
      web_, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* body) {
        static_cast<std::string*>(body)->append(data, size);
        return size;
      });
  const bool answered = curl_easy_perform(web_) == CURLE_OK;
  // Stays 0 when no answer came. An HTTP error such as 404 is an answer too, with its status and
  // body.
  status_ = 0;
  if (answered) curl_easy_getinfo(web_, CURLINFO_RESPONSE_CODE, &status_);
  return answered ? std::optional(body) : std::nullopt;
}

Json PlayerClient::post(const std::string& path, const Form& form) {
  std::string fields;
  for (const auto& [name, value] : form) {
    // Values are percent-encoded, names go as they stand: view_ad with "a b" becomes
    // "view_ad=a%20b&".
    const std::unique_ptr<char, void (*)(void*)> encoded(
        curl_easy_escape(web_, value.c_str(), static_cast<int>(value.size())), curl_free);
    fields += name + "=" + encoded.get() + "&";
  }
  auto* headers = curl_slist_append(nullptr, ("Accept-Language: " + language_).c_str());
  if (!accessToken.empty())
    headers = curl_slist_append(headers, ("Authorization: Bearer " + accessToken).c_str());
  curl_easy_setopt(web_, CURLOPT_HTTPHEADER, headers);
  // This also makes the request a POST again after a get. Curl copies neither the fields nor the
  // headers, so both must live until ask has returned.
  curl_easy_setopt(web_, CURLOPT_POSTFIELDS, fields.c_str());
  const auto reply = ask(settings_["server.mena"].toText() + "/api/v1" + path);
  curl_slist_free_all(headers);
  return reply ? Json::parse(*reply).value_or(Json()) : Json();
}

Json PlayerClient::data(const std::string& path, const Form& form) {
  auto reply = post(path, form);
  // An answer without a status counts as refused here, also the empty value after a broken
  // connection.
  EXPECT_TRUE(mayBeRefused || reply["status"].toBool(false)) << path << ": " << reply.dump();
  return reply["data"];
}

std::string PlayerClient::refusal(const std::string& path, const Form& form) {
  auto reply = post(path, form);
  return reply["status"].toBool(true) ? "" : reply["message"].toText();
}

std::string PlayerClient::get(const std::string& address) {
  // Drops the header list, which the last post has already freed.
  curl_easy_setopt(web_, CURLOPT_HTTPHEADER, nullptr);
  curl_easy_setopt(web_, CURLOPT_HTTPGET, 1L);
  return ask(address).value_or("");
}

void PlayerClient::take(const Json& data) {
  id = data["player"]["id"].toInt64(0);
  name = data["player"]["name"].toText("");
  chatToken = data["chat_token"].toText("");
  // Tokens are replaced only when the answer brings new ones; otherwise those in use stay valid
  // for the next request.
  if (data.has("access_token")) accessToken = data["access_token"].toText();
  if (data.has("refresh_token")) refreshToken = data["refresh_token"].toText();
}

void PlayerClient::signUp(const std::string& chosenName) {
  // The guest's token must be taken first, since the edit that follows is sent with it.
  take(data("/player/register/fast"));
  if (chosenName.empty()) return;
  name = chosenName;
  data("/player/profile/edit", {{"username", name},
                                {"current_password", ""},
                                {"new_password", "secret7"},
                                {"confirm_new_password", "secret7"}});
}

void PlayerClient::renew() {
  // Uses post because the new token stands at the top of the answer, not under "data".
  accessToken = post("/player/token/refresh", {{"refresh_token", refreshToken}})["access_token"].toText();
}

// Copies the tokens only; id, name and chat token are filled in by load.
void PlayerClient::signIn(const PlayerClient& other) {
  accessToken = other.accessToken;
  refreshToken = other.refreshToken;
}

Json PlayerClient::load() {
  auto loaded = data("/player/load", {{"username", name}});
  // Must come before connect, which builds its client id, login and topic from what is taken here.
  take(loaded);
  if (!broker_) connect();
  return loaded;
}

void PlayerClient::connect() {
  // A broker drops an older connection when the same client id comes again, so the device number
  // keeps two devices of one account apart: id 7, token "abc" and device "101" give "7-abc101".
  auto clientId = std::to_string(id) + "-" + chatToken + device_;
  broker_ = mosquitto_new(clientId.c_str(), true, this);
  mosquitto_username_pw_set(broker_, std::to_string(id).c_str(), chatToken.c_str());
  mosquitto_tls_set(broker_, settings_["tls.authorityFile"].toText().c_str(), nullptr, nullptr, nullptr,
                    nullptr);
  auto topic = region() + ("/player/" + std::to_string(id));
  // The will travels with the connection request, so it has to be set before connecting.
  mosquitto_will_set(broker_, (topic + "/status").c_str(), 1, "0", 2, false);
  // The callbacks run on the loop's thread and get the client through the pointer given to
  // mosquitto_new. Each takes lock_ before it touches shared fields.
  mosquitto_connect_callback_set(broker_, [](mosquitto*, void* self, int refused) {
    auto& client = *static_cast<PlayerClient*>(self);
    std::lock_guard guard(client.lock_);
    client.connected_ = refused;
    client.arrived_.notify_all();
  });
  mosquitto_subscribe_callback_set(broker_, [](mosquitto*, void* self, int, int, const int* granted) {
    auto& client = *static_cast<PlayerClient*>(self);
    std::lock_guard guard(client.lock_);
    client.subscribed_ = *granted;
    client.arrived_.notify_all();
  });
  mosquitto_publish_callback_set(broker_, [](mosquitto*, void* self, int) {
    auto& client = *static_cast<PlayerClient*>(self);
    std::lock_guard guard(client.lock_);
    // Only the last confirmation wakes the waiting thread, since waitUntilPublished looks for
    // zero.
    if (--client.underWay_ == 0) client.arrived_.notify_all();
  });
  mosquitto_message_callback_set(broker_, [](mosquitto*, void* self, const mosquitto_message* message) {
    auto& client = *static_cast<PlayerClient*>(self);
    std::lock_guard guard(client.lock_);
    client.events_.push_back(
        *Json::parse({static_cast<const char*>(message->payload), static_cast<size_t>(message->payloadlen)}));
    client.arrived_.notify_all();
  });
  ASSERT_EQ(mosquitto_connect(broker_, settings_["mqtt.international"].toText().c_str(),
                              settings_["mqtt.port"].toInt(), 30),
            MOSQ_ERR_SUCCESS);
  mosquitto_loop_start(broker_);
  {
    // The lock ends with this block, because subscribe takes the same mutex, which can't be locked
    // twice by one thread.
    std::unique_lock guard(lock_);
    ASSERT_TRUE(arrived_.wait_for(guard, kPatience, [&] { return connected_ >= 0; }));
    ASSERT_EQ(connected_, 0) << mosquitto_connack_string(connected_);
  }
  ASSERT_TRUE(subscribe(topic));
}

// The broker answers with the quality of service it grants: 2 is what was asked for, 128 means a
// refusal. Both end the wait, but only 2 counts as success. One request is awaited at a time, as
// subscribed_ holds a single answer.
bool PlayerClient::subscribe(const std::string& topic) {
  std::unique_lock guard(lock_);
  subscribed_ = -1;
  mosquitto_subscribe(broker_, nullptr, topic.c_str(), 2);
  EXPECT_TRUE(arrived_.wait_for(guard, kPatience, [&] { return subscribed_ >= 0; }));
  return subscribed_ == 2;
}

void PlayerClient::publish(const std::string& topic, const Json& message, bool retained) {
  auto text = message.dump();
  {
    std::lock_guard guard(lock_);
    // Counted before sending, since the confirmation may arrive on the other thread before
    // mosquitto_publish returns.
    ++underWay_;
  }
  mosquitto_publish(broker_, nullptr, topic.c_str(), static_cast<int>(text.size()), text.data(), 2, retained);
}

void PlayerClient::waitUntilPublished() {
  std::unique_lock guard(lock_);
  EXPECT_TRUE(arrived_.wait_for(guard, kPatience, [&] { return underWay_ == 0; }));
}

Json PlayerClient::nextEvent() {
  std::unique_lock guard(lock_);
  if (!arrived_.wait_for(guard, kPatience, [&] { return !events_.empty(); })) return {};
  auto event = events_.front();
  events_.pop_front();
  return event;
}

// Each event of another type starts a new wait of up to ten seconds, so a steady stream of them
// prolongs the whole. An event without "data" is returned entire.
Json PlayerClient::event(int type) {
  while (true) {
    auto event = nextEvent();
    if (event.isNull()) break;
    if (event["type"].toInt() == type) return event.has("data") ? event["data"] : event;
  }
  ADD_FAILURE() << name << " hears no event " << type;
  return {};
}

// Looks through what has already arrived as well and leaves the queue as it is, so event can still
// fetch what was heard.
bool PlayerClient::hears(int type, double seconds) {
  std::unique_lock guard(lock_);
  auto is = [&](const Json& event) { return event["type"].toInt() == type; };
  return arrived_.wait_for(guard, std::chrono::duration<double>(seconds),
                           [&] { return std::any_of(events_.begin(), events_.end(), is); });
}

int64_t PlayerClient::startGame() {
  return data("/game/random", {{"extra_game", "0"}, {"view_ad", "0"}})["game"]["id"].toInt64();
}

Json PlayerClient::game(int64_t id) { return data("/game/fetch", {{"game_id", std::to_string(id)}})["game"]; }

int64_t PlayerClient::foundClan(const std::string& title, const std::string& type) {
  return data("/clan/new",
              {{"title", title}, {"description", title}, {"type", type}, {"min_level", "6"}})["clan"]["id"]
      .toInt64();
}

bool PlayerClient::joinClan(int64_t clan, const std::string& source) {
  return !data("/clan/join/request", {{"clan_id", std::to_string(clan)}, {"join_type", source}}).empty();
}

PlayerClient::Form PlayerClient::clanRoundAnswers(const Json& begun, int correct) const {
  return {{"round_id", begun["id"].toText()}, {"answers", answersTo(begun["questions"], correct).dump()}};
}

void PlayerClient::say(int64_t clan, const std::string& text, int64_t at) {
  publish(clanTopic(clan), Json::object({{"recipient", clan},
                                         {"type", 103},
                                         {"message", Json::object({{"text", text}})},
                                         {"timestamp", at},
                                         {"content", text},
                                         {"sender", id}}));
}

// The first questions are answered rightly, the others wrongly: with correct at 2, the third gets
// status -1. The wrong choice is the one after the right one, from 1 to 4 in a circle: 2 becomes
// 3, and 4 becomes 1.
Json PlayerClient::answersTo(const Json& questions, int correct) const {
  Json answers = Json::array();
  for (const auto& question : questions.items()) {
    // The id comes first, because deciphering the answer and enciphering the hint both need it.
    auto id = decipher(question["id_enc"], "");
    int right = Json(decipher(question["answer"], id)).toInt();
    bool knows = static_cast<int>(answers.size()) < correct;
    answers.add(Json::object({{"status", knows ? 1 : -1},
                              {"question_number", static_cast<int>(answers.size()) + 1},
                              {"time", 1},
                              {"question_id", Json(id).toInt64()},
                              {"answer", knows ? right : right % 4 + 1},
                              {"rate", 0},
                              {"hint", encipher("-1", id)}}));
  }
  return answers;
}

PlayerClient::Form PlayerClient::answersFor(const Json& round, int correct) const {
  auto submitted = Json::array(
      {Json::object({{"answers", answersTo(round["questions"], correct)}, {"round_id", round["id"]}})});
  return {{"submittedAnswers", submitted.dump(2)}};
}

// Returns the first active category that none of the rounds has used, or an empty text when none
// is left.
std::string PlayerClient::newCategory(const Json& rounds) {
  const Json all = post("/question/category/get-by-country");
  for (const auto& category : all["categories"].items()) {
    auto played = [&](const Json& round) { return round["category"]["id"] == category["id"]; };
    if (category["status"] == "ACTIVE" && std::ranges::none_of(rounds.items(), played))
      return category["id"].toText();
  }
  return "";
}

Json PlayerClient::playRound(int64_t id, int correct) {
  auto fetched = game(id);
  const auto& rounds = fetched["rounds"];
  // A round is still to be opened when fewer exist than the current number says: two rounds with
  // number 3 need a category, three rounds mean that the last one is played.
  bool opens = static_cast<int>(rounds.size()) < fetched["current_round_number"].toInt();
  auto round = opens ? data("/game/setcategory", {{"game_id", std::to_string(id)},
                                                  {"category_id", newCategory(rounds)},
                                                  {"hint_used", encipher("0", std::to_string(id))}})["round"]
                     : rounds[rounds.size() - 1];
  return data("/question/submit", answersFor(round, correct));
}

// Works on its own copy; the tournament's plain id is needed to decipher both fields.
Json PlayerClient::open(Json tournament) const {
  for (const char* name : {"status", "remaining_time"})
    tournament.set(name, decipher(tournament[name], tournament["id"].toText()));
  return tournament;
}

Json PlayerClient::attend() { return open(data("/tournament/attend", {{"view_ad", "0"}})["tournament"]); }

Json PlayerClient::tournament(int64_t id) {
  return open(data("/tournament/fetch", {{"tournament_id", std::to_string(id)}})["tournament"]);
}

PlayerClient::Form PlayerClient::tournamentGame(int64_t id, int correct, int seconds) {
  const auto tournament = std::to_string(id);
  // The play request is really sent here, to get the questions; only the submission is left to the
  // caller.
  const auto questions = data("/tournament/play", {{"tournament_id", tournament}})["questions"];
  return {{"tournament_id", tournament},
          {"total_time", std::to_string(seconds)},
          {"answers", answersTo(questions, correct).dump()}};
}

Json PlayerClient::playTournament(int64_t id, int correct, int seconds) {
  return data("/tournament/submit", tournamentGame(id, correct, seconds));
}

void PlayerClient::giveUpTournament(int64_t id) {
  data("/tournament/giveup", {{"tournament_id", std::to_string(id)}});
}

}  // namespace velmora
