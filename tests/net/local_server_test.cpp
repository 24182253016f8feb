/*
 * Plays a new player's day against a real server and broker: signing up, loading, tokens that end,
 * a lost reply and a broker that goes away. The fixture points the game's settings at the local
 * server, post() turns a request with callbacks into a plain call, and the one test builds on what
 * it got before, so its steps can't change places.
 */
#include "support/local_server.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "core/push_event_type.h"
#include "net/network.h"
#include "signed_in_player.h"

using namespace velmora;

namespace {

// A player who signs up at the real server.
struct LocalServerTest : SignedInPlayer {
  LocalServer server;
  Listener& screen = stage.root().add("Main").add<Listener>();
  std::string chatToken;

  LocalServerTest() {
    // Nobody is signed in yet; the test takes the id from the server's reply.
    playerId = -1;
    // Looked up at each call, so the token that the test stores later counts.
    gameLink.chatToken = [this] { return chatToken; };
    Settings::load(server.settings());
    AppConstants::mqttPort = Settings::number("mqtt.port");
    AppConstants::SetServer("international");
    AppConstants::SetPathsForLanguage(Localization::currentLanguage);
  }
  // The reply, or what the failure callback got under "failure".
  Json post(const std::string& path, const Form& form, const char* name) {
    Json got;
    Network::Post(
        AppConstants::baseUrl + path, form, name, [&](const Json& reply) { got = reply; },
        [&](const Json& reply) {
          got = Json::object({{"failure", reply}});
        });
    // A null value stands for no answer yet.
    EXPECT_TRUE(waitFor([&] { return !got.isNull(); }));
    return got;
  }
};

}  // namespace

TEST_F(LocalServerTest, APlayerStaysConnectedThroughABadDay) {
  auto player = post(ServerPaths::playerRegisterFast, {}, RequestNames::fastRegister)["data"];
  Network::SetJwtToken(player["refresh_token"].toText(), player["access_token"].toText());
  player = post(ServerPaths::playerLoad, {{"username", ""}}, "Load")["data"];
  playerId = player["player"]["id"].toInt64();
  chatToken = player["chat_token"].toText();

  MessagePipe::StartListening(PushEventType::GAME_ACCEPTED, {&screen, &Listener::on});
  auto hears = [&](int number) {
    return waitFor([&] {
      // Sent again at each look, as the subscription may not have reached the broker yet. The same
      // number can thus be heard several times, which is why just the last one is compared.
      server.send(playerId, 1, Json::object({{"number", number}}));
      return !screen.heard.empty() && screen.heard.back()["number"] == number;
    });
  };
  EXPECT_TRUE(hears(1));

  server.endTokens();
  // Has to bring a game although the tokens have just ended.
  auto game = post(ServerPaths::gameRandom, {}, RequestNames::startRandomGame)["data"]["game"];
  ASSERT_TRUE(game.isObject());
  server.loseReply("/player/statistics");
  // A reply that never came is told as status code 0, and the request after it has to work again.
  EXPECT_EQ(post(ServerPaths::playerStatistics, {{"user_id", playerId}}, "test")["failure"]["statusCode"],
            "0");
  EXPECT_TRUE(
      post(ServerPaths::gameFetch, {{"game_id", game["id"].toInt64()}}, RequestNames::getOneVori)["data"]
          .isObject());

  server.broker(false);
  server.broker(true);
  // Nothing listens anew here: the listener from before has to hear across the broker's restart.
  EXPECT_TRUE(hears(2));
}
