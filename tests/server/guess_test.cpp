/*
 * Checks that logging in stays possible for the owner of an account while guessing at passwords
 * and phone codes is slowed down. SetUp gives the first player a name and password, and the login
 * helpers return the message shown to the player, which is empty on success. Passwords and codes
 * that the server sends are read from numbered files in the fixture's folder, so the number of
 * letters sent before matters to a test.
 */
#include "core/files.h"
#include "server/accounts/passwords.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct Guessing : WorldTest {
  const std::string owner = signUp("her phone");

  void SetUp() override {
    post("/player/profile/edit",
         Json::object({{"username", "Noura"},
                       {"email", "noura@example.com"},
                       {"new_password", "a secret"},
                       {"confirm_new_password", "a secret"}}),
         owner);
  }
  // What the player reads; empty when it is right.
  std::string login(const std::string& password, const std::string& device) {
    return post("/player/login",
                Json::object({{"username", "Noura"}, {"password", password}, {"UDID", device}}))["message"]
        .toText("");
  }
  std::string loginByPhone(const std::string& code) {
    return post("/player/login",
                Json::object({{"phone_number", "0501234567"}, {"password", code}}))["message"]
        .toText("");
  }
  std::string codeIn(const std::string& letter) const {
    auto text = Files::read(folder / letter).value();
    // The text ends with the four digits and one more character, so the last five are taken
    // without the final one.
    return text.substr(text.size() - 5, 4);
  }
};

const std::string kWait = phrases::kTooManyGuesses.en;

}  // namespace

TEST_F(Guessing, HashingAPasswordKeepsNobodyWaiting) {
  int answered = 0;
  // Counts the requests that are answered while the login is still being worked on. It would stay
  // 0 if hashing held up everything else.
  meanwhile = [&] { answered += post("/player/friends", {}, owner)["status"].toBool(); };
  EXPECT_EQ(login("a secret", ""), "");
  EXPECT_GT(answered, 0);
}

// Names lose the invisible sign that belongs to this emoji. Hashes were made with it.
TEST_F(Guessing, APasswordWithAnEmojiStillLeadsIn) {
  const std::string heart = "I \u2764\uFE0F owls";
  world.work([&] { world.player(1).password = hashPassword(heart); });
  EXPECT_EQ(login(heart, ""), "");
}

TEST_F(Guessing, ANameOfAnEarlierVersionStillLeadsIn) {
  // These characters show as blanks. The name is written straight into the world, past the checks
  // of the profile form.
  const std::string unseen = "\u3164\u3164\u3164";
  world.work([&] { world.player(1).name = unseen; });
  EXPECT_TRUE(post("/player/login", Json::object({{"username", unseen}, {"password", "a secret"}}))["status"]
                  .toBool());
}

TEST_F(Guessing, StrangersAreSlowedDownAndTheOwnerComesIn) {
  int guesses = 0;
  // Each guess comes from a new device, so the wait has to belong to the account. The limit of 10
  // ends the loop if no wait ever comes.
  for (; login("guess", "device " + std::to_string(guesses)) != kWait; ++guesses) ASSERT_LT(guesses, 10);
  EXPECT_GE(guesses, 3) << "people mistype";
  EXPECT_EQ(login("a secret", "another device"), kWait) << "or the wait would tell which guess is right";
  // The device that the account was made on gets in during the wait.
  EXPECT_EQ(login("a secret", "her phone"), "");
  post("/player/password/forgot", Json::object({{"username_or_email", "Noura"}}));
  const auto letter = Files::read(folder / "0002.txt").value();
  EXPECT_EQ(login(letter.substr(letter.size() - 11, 10), "a borrowed phone"), "");
  Clock::advance(30);
  EXPECT_EQ(login("a secret", "her new phone"), "");
}

TEST_F(Guessing, ADayOfGuessesFindsNoCode) {
  auto own = "/users/1/phone_number";
  post(own, Json::object({{"phone_number", "0501234567"}}), owner);
  post(own + std::string("/verify"),
       Json::object({{"phone_number", "0501234567"}, {"otp", codeIn("0002.txt")}}), owner);
  int guesses = 0;
  // One guess a minute for a day makes 1440. Those answered with the wait don't count, as they
  // tell nothing about the code.
  for (int i = 0; i < 24 * 60; ++i, Clock::advance(60)) guesses += loginByPhone("guess") != kWait;
  EXPECT_LT(guesses, 200) << "of 10,000 codes";
  EXPECT_GT(guesses, 50);

  // Whoever asks for codes to another's phone and guesses at them doesn't spoil the one that its owner has
  // got.
  Clock::advance(900);
  auto ask = [&] { post("/auth/generate_otp", Json::object({{"phone_number", "0501234567"}})); };
  ask();
  ask();
  // The code of the first request has to work although a second one followed.
  EXPECT_EQ(loginByPhone(codeIn("0003.txt")), "");

  for (int i = 0; i < 100; ++i) ask();
  EXPECT_FALSE(Files::exists(folder / "0012.txt")) << "a phone isn't flooded with texts";
}
