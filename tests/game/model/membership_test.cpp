/*
 * Checks that a load whose reply is valid JSON but holds no player ends in the failure callback
 * with the code "Unreadable".
 */
#include "model/membership.h"

#include "model/local_player.h"
#include "net/https_server.h"
#include "net/signed_in_player.h"

using namespace velmora;

// Otherwise the main screen would open for nobody.
TEST_F(SignedInPlayer, ALoadThatBringsNoPlayerHasFailed) {
  HttpsServer server(Keys::get().authority);
  server.answer([](const auto&) { return HttpsServer::Reply{200, R"({"status": true})"}; });
  AppConstants::baseUrl = "https://localhost:" + std::to_string(server.port());
  std::string loaded;
  MemberShip::Load([&] { loaded = "yes"; }, [&](const Json& reply) { loaded = reply["code"].toText(); }, {});
  // Waiting until the main thread is idle also lets a late second callback overwrite the result.
  EXPECT_TRUE(waitFor([&] { return !loaded.empty() && MainThread::idle(); }));
  EXPECT_EQ(loaded, "Unreadable");
}
