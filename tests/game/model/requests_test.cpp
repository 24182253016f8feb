/*
 * Sends the player's requests to a local server and checks both the answer and the model
 * afterwards. answerTo waits for one of the two callbacks and gives a value only when the first
 * was called. The server can be told to refuse a path or to lose a reply, which shows what the
 * model keeps after a failure. Where a test calls client.load(), the checks that follow compare
 * with what the server has stored, not just with what the model changed by itself.
 */
#include "config/server_flags.h"
#include "content/asset_update_manager.h"
#include "core/clock.h"
#include "core/utils.h"
#include "storage/category_table.h"
#include "support/model_client.h"

using namespace velmora;

namespace {

// Everything else that a player asks of the server.
struct PlayerRequests : testing::Test {
  TemporaryFolder home;
  LocalServer server;
  // Needs the folder and the server's settings, so it is declared after both and is destroyed
  // before them.
  ModelClient client{home.path(), server.settings()};

  // Registers a further player and returns the server's record of it, for tests that need an
  // opponent besides client.me().
  Json somebody() { return client.post("/player/register/fast", {}, "other").value()["data"]["player"]; }
  std::vector<Opponent> find(const std::string& name) {
    // Stays empty until the answer comes, which tells "nobody found" from "not answered yet". The
    // callback writes to this local variable, so the function has to wait before it returns.
    std::optional<std::vector<Opponent>> found;
    client.me().FindOpponent(name, [&found](const std::vector<Opponent>& players) { found = players; }, {});
    client.waitFor([&] { return found.has_value(); });
    return *found;
  }
};

}  // namespace

TEST_F(PlayerRequests, FriendsAndInvitations) {
  auto other = somebody();
  auto found = find(other["name"].toText());
  ASSERT_EQ(found.size(), 1u);
  auto& me = client.me();
  int64_t id = found[0].id;
  EXPECT_EQ(id, other["id"].toInt64());

  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.AddFriend(found[0], ok, no); }));
  EXPECT_TRUE(me.IsFriend(id));
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.GameInvite(id, ok, no, false); }));
  ASSERT_EQ(me.games.size(), 1u);
  EXPECT_EQ(me.games[0]->state, GameState::WAITING_FOR_ACCEPTION);
  EXPECT_EQ(me.games[0]->opponent.id, id);
  // A second invitation to the same player is refused, and the refusal must not leave another game
  // in the list.
  EXPECT_FALSE(client.answerTo([&](Reply ok, Reply no) { me.GameInvite(id, ok, no, false); }))
      << "one is enough";
  EXPECT_EQ(me.games.size(), 1u);

  // The id 404 is not among the friends. It must not spoil the request for the one who is.
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.DeleteFriends({id, 404}, ok, no); }));
  EXPECT_FALSE(me.IsFriend(id));
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.ReportUser(id, ok, no); }));
}

TEST_F(PlayerRequests, AGameIsGivenUpAndCleared) {
  auto& me = client.me();
  client.startGame();
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { client.game().GiveUp(ok, no); }));
  // Reads the state back from the server before the finished game is cleared.
  client.load();
  EXPECT_EQ(me.games.at(0)->state, GameState::GIVE_UP);
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.DeleteCompletedGames(ok, no); }));
  EXPECT_TRUE(me.games.empty());
}

// An extra game costs coins or an advert, never both, and only once.
TEST_F(PlayerRequests, GamesBeyondTheLimitArePaidOnce) {
  auto& me = client.me();
  // Takes a new opponent each time, since a second game with the same one would be refused for
  // that reason and not because of the limit.
  auto invite = [&] {
    auto other = somebody()["id"].toInt64();
    return client.answerTo([&](Reply ok, Reply no) { me.GameInvite(other, ok, no, false); }).has_value();
  };
  for (int i = 0; i < AppConstants::activeGameLimit; ++i) EXPECT_TRUE(invite());
  const int coins = me.coin->amount;
  EXPECT_FALSE(invite());
  // Once paid for with coins, one game beyond the limit is accepted and its cost is taken. The
  // next invitation fails again, because the payment covered a single game. The advert then buys
  // one more and leaves the coins alone.
  AppConstants::extraGamePaid = true;
  AppConstants::extraGame = ExtraGame::ForCoins;
  EXPECT_TRUE(invite());
  EXPECT_EQ(me.coin->amount, coins - AppConstants::extraGameCost);
  EXPECT_FALSE(invite());
  AppConstants::extraGame = ExtraGame::ForAdvert;
  EXPECT_TRUE(invite());
  EXPECT_EQ(me.coin->amount, coins - AppConstants::extraGameCost);

  AppConstants::extraGame = ExtraGame::ForAdvert;
  // A refused request must not use up the advert. The next start still succeeds with it, and only
  // then does ExtraGame() return "0".
  server.refuse("/game/random");
  EXPECT_FALSE(client.answerTo([&](Reply ok, Reply no) { me.StartRandomGame(ok, no, true); }));
  server.refuse("");
  client.startGame();
  EXPECT_STREQ(me.ExtraGame(), "0");
  client.load();
  EXPECT_EQ(me.coin->amount, coins - AppConstants::extraGameCost);

  // Nothing says that it was counted, so the player taps again.
  const size_t games = me.games.size();
  AppConstants::extraGamePaid = true;
  // The first try fails for the player because its reply is lost. The second must end with one new
  // game and one new payment, which makes two payments in coins over the whole test.
  server.loseReply("/game/random");
  EXPECT_FALSE(client.answerTo([&](Reply ok, Reply no) { me.StartRandomGame(ok, no, false); }));
  client.startGame();
  client.load();
  EXPECT_EQ(me.games.size(), games + 1);
  EXPECT_EQ(me.coin->amount, coins - 2 * AppConstants::extraGameCost);
}

TEST_F(PlayerRequests, TheAccount) {
  auto& me = client.me();
  EXPECT_TRUE(me.guest);
  // A guest has no password yet, so the current one stays empty. Choosing a name and a password
  // ends the guest state, and the load afterwards shows that the server kept the name.
  LocalPlayer::ProfileChange change{.username = "ليلى2024",
                                    .currentPassword = "",
                                    .newPassword = "Secret1",
                                    .confirmNewPassword = "Secret1"};
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.EditUserProfile(change, ok, no); }));
  EXPECT_FALSE(me.guest);
  EXPECT_EQ(me.username, "ليلى2024");
  client.load();
  EXPECT_EQ(me.username, "ليلى2024");

  const std::string phone = "971501234567";
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.InsertPhoneNumber(phone, ok, no); }));
  EXPECT_FALSE(client.answerTo([&](Reply ok, Reply no) { me.VerifyPhoneNumber("wrong", phone, ok, no); }));
  auto letter = server.lastLetter();
  // Cuts the last run of digits out of the letter. In "code 1234." the last digit is at 8 and the
  // last other character before it at 4, so the cut starts at 5; the next line drops the full
  // stop. If the digits open the letter, npos + 1 gives 0, which is right as well.
  auto code = letter.substr(letter.find_last_not_of("0123456789", letter.find_last_of("0123456789")) + 1);
  code = code.substr(0, code.find_first_not_of("0123456789"));
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.VerifyPhoneNumber(code, phone, ok, no); }))
      << letter;
  client.load();
  EXPECT_EQ(me.phoneNumber, phone);
}

TEST_F(PlayerRequests, RewardsAndHearts) {
  auto& me = client.me();
  int coins = me.coin->amount;
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.GetAdReward(ok, no, 30, "video"); }));
  EXPECT_GT(me.coin->amount, coins);
  EXPECT_GT(me.nextFreeCoinAdAt, 0);

  // Changes the server's side alone, so the 2 seen below can only have come with the reply.
  server.setPlayer(me.id, "hearts", 2);
  // ReloadHearts reports success without a reply, while `ok` expects one; the lambda passes an
  // empty one.
  EXPECT_TRUE(client.answerTo([&](Reply ok, Reply no) { me.ReloadHearts([ok] { ok({}); }, no); }));
  EXPECT_EQ(me.hearts.amount, 2);
  server.refuse("/player/heart_revive");
  EXPECT_FALSE(client.answerTo([&](Reply ok, Reply no) { me.ReloadHearts([ok] { ok({}); }, no); }));
}

TEST_F(PlayerRequests, TheLastHeartComesAlthoughAnAnswerGotLost) {
  auto& me = client.me();
  // The held clock stands still until it is advanced, so the test decides when the request counts
  // as timed out. It must be released at the end for later tests.
  Clock::hold(Clock::unixMilliseconds(), Clock::zone());
  server.setPlayer(me.id, "hearts", ServerFlags::maxHearts - 1);
  // The server's time moves on by one heart's duration, and the model's last heart is set equally
  // far back, so both sides agree that one is due.
  server.letPass(ServerFlags::heartReviveDuration);
  me.hearts.amount = ServerFlags::maxHearts - 1;
  me.hearts.lastHeartRevivedAt = Utils::Now() - ServerFlags::heartReviveDuration;
  server.loseReply("/player/heart_revive");
  me.CalculateUserHearts();
  client.post("/player/friends", {}, "meanwhile");
  // This call still falls within the timeout of the request whose reply was lost. Only after the
  // clock has passed the timeout does the third call have to bring the heart.
  me.CalculateUserHearts();
  Clock::advance(AppConstants::requestTimeout + 1);
  me.CalculateUserHearts();
  client.waitFor([&] { return me.hearts.amount == ServerFlags::maxHearts; });
  Clock::release();
}

TEST_F(PlayerRequests, NewerCataloguesComeFromTheServer) {
  auto& manager = AssetUpdateManager::Instance();
  // `done` is local to the lambda, which therefore waits for the answer before it returns.
  auto update = [&] {
    bool done = false;
    manager.SendRequestAssetUpdate([&done] { done = true; });
    client.waitFor([&] { return done; });
  };
  // The server has nothing newer yet, so the built-in version stays. After version 300 is set
  // there, the same call takes it over, and the new reason comes last in the list.
  update();
  EXPECT_EQ(AssetUpdateManager::GetAssetUpdateVersion(), AppConstants::assetVersion);
  server.command(*Json::parse(R"({"do": "set", "new_catalogues": {"asset_version": 300, "new_reasons": [
      {"id": 77, "text": "جديد", "status": "ACTIVE", "position": 9}]}})"));
  update();
  EXPECT_EQ(AssetUpdateManager::GetAssetUpdateVersion(), 300);
  EXPECT_EQ(manager.GetReasonData().back().text, "جديد");
}

TEST_F(PlayerRequests, AnUnknownCategoryComesFromTheServer) {
  CategoryTable table;
  // With the second argument true the category is not found. The plain lookup returns it although
  // it is inactive, and an id that the server does not know either gives an empty result.
  EXPECT_FALSE(table.GetDataById(23, true));
  auto category = table.GetDataById(23);
  ASSERT_TRUE(category);
  EXPECT_EQ(category->title, Localization::GetText("General_Knowledge"));
  EXPECT_FALSE(category->isActive) << "it belongs to another edition";
  EXPECT_EQ(table.GetAllData(true).size(), 16u);
  EXPECT_FALSE(table.GetDataById(9999));
}
