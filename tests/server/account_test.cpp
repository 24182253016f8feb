/*
 * Checks how an account is made, named, entered and confirmed, by sending a client's requests to a
 * local server. The fixture signs a guest up and loads the account before a test begins, so the
 * player's id and tokens are there from its first line. The tests use data where a request should
 * succeed and refusal where it should be turned down, a text that isn't empty being the sign of
 * that. Codes, passwords and links come from the server's last letter, so they have to be read
 * before another one is sent. Questions of long time spans use a world whose clock can be moved.
 */
#include <gtest/gtest.h>

#include "support/local_server.h"
#include "support/player_client.h"
#include "world_fixture.h"

using namespace velmora;
using velmora::server::WorldTest;

namespace {

struct Account : testing::Test {
  // Stands before the player, whose initializer asks it for its settings.
  LocalServer server;
  PlayerClient player{server.settings()};

  void SetUp() override {
    player.signUp();
    player.load();
  }
  PlayerClient::Form credentials(const std::string& name, const std::string& password) {
    return {{"username", name}, {"password", password}};
  }
  // Turns the guest into a full player with one request. The current password is empty because a
  // guest has none yet. Later steps sign in with this same name and password.
  void finishSignUp() {
    player.data("/player/profile/edit", {{"username", "نورة_7"},
                                         {"email", "noura@example.com"},
                                         {"current_password", ""},
                                         {"new_password", "first secret"},
                                         {"confirm_new_password", "first secret"}});
  }
  // The line ends at the close have to go first, or they would stay on the word: "code 1234\n"
  // gives "1234".
  std::string lastWord() {  // of the last letter: a code or a password
    auto letter = server.lastLetter();
    while (letter.ends_with('\n')) letter.pop_back();
    // Without any space rfind gives npos, and npos + 1 is 0, so the whole letter is the word.
    return letter.substr(letter.rfind(' ') + 1);
  }
};

}  // namespace

TEST_F(Account, AGuestBecomesAPlayerWithANameAndAPassword) {
  EXPECT_TRUE(player.load()["player"]["guest"].toBool());
  // The name that a guest is given opens nothing without a password.
  EXPECT_FALSE(player.refusal("/player/login", credentials(player.name, "")).empty());
  finishSignUp();
  auto loaded = player.load();
  EXPECT_FALSE(loaded["player"]["guest"].toBool());
  EXPECT_EQ(loaded["player"]["name"].toText(), "نورة_7");

  PlayerClient other(server.settings());
  EXPECT_FALSE(other.refusal("/player/login", credentials("نورة_7", "another")).empty());
  auto signedIn = other.data("/player/login", credentials("نورة_7", "first secret"));
  EXPECT_EQ(signedIn["player"]["id"].toInt64(), player.id);

  // This one is refused for what it is, and the refusal doesn't use up the one change, since the
  // next request still succeeds.
  EXPECT_EQ(player.refusal("/player/profile/edit", {{"username", "a b"}}).empty(), false);
  // The name chosen at the end of the sign-up didn't count as a change either.
  player.data("/player/profile/edit", {{"username", "Noura"}});
  EXPECT_FALSE(player.refusal("/player/profile/edit", {{"username", "Noura2"}}).empty())
      << "the name changes once";
  // Somebody who has not yet chosen a name, so that the refusal comes from the name and not from
  // an earlier change. Capitals don't make it a different one.
  other.signUp();
  EXPECT_FALSE(other.refusal("/player/profile/edit", {{"username", "NOURA"}}).empty()) << "it is taken";
}

// A lost password is asked for with a name or an address in the same field, so one text must not
// mean two people. Both directions are tried: a name that is another's address, and an address
// that is another's name.
TEST_F(Account, NobodyIsNamedLikeTheAddressOfAnother) {
  player.data("/player/profile/edit", {{"email", "noura@mail.com"}});
  PlayerClient other(server.settings());
  other.signUp();
  EXPECT_FALSE(other.refusal("/player/profile/edit", {{"username", "noura@mail.com"}}).empty());
  other.data("/player/profile/edit", {{"username", "amal@mail.com"}});
  EXPECT_FALSE(player.refusal("/player/profile/edit", {{"email", "amal@mail.com"}}).empty());
}

TEST_F(Account, ALostPasswordIsReplacedByMail) {
  finishSignUp();
  player.data("/player/password/forgot", {{"username_or_email", "noura@example.com"}});
  // Kept from the first letter, since the login below has to work with it even after the second
  // request.
  auto passing = lastWord();
  // Whoever else asks for one doesn't spoil it.
  player.data("/player/password/forgot", {{"username_or_email", "noura@example.com"}});
  player.data("/player/login", credentials("نورة_7", passing));
  auto change = [&](const std::string& current) {
    return PlayerClient::Form{{"current_password", current},
                              {"new_password", "second secret"},
                              {"confirm_new_password", "second secret"}};
  };
  // A wrong current password changes nothing, so the passing one is still good for the next
  // request.
  EXPECT_FALSE(player.refusal("/player/profile/edit", change("a guess")).empty());
  player.data("/player/profile/edit", change(passing));
  // Once a new password is chosen, both the mailed one and the one from before are over.
  EXPECT_FALSE(player.refusal("/player/login", credentials("نورة_7", passing)).empty());
  EXPECT_FALSE(player.refusal("/player/login", credentials("نورة_7", "first secret")).empty());
  player.data("/player/login", credentials("نورة_7", "second secret"));
}

TEST_F(Account, APhoneSignsInWithACode) {
  auto own = "/users/" + std::to_string(player.id) + "/phone_number";
  // Typed with Arabic digits, a dash and a space. The later requests send 0501234567 and mean the
  // same number.
  player.data(own, {{"phone_number", "٠٥٠-123 4567"}});
  // The whole reply is needed here, as the test looks at the status in its body and not just at
  // the refusal.
  auto wrong = player.post(own + "/verify", {{"phone_number", "0501234567"}, {"otp", "12"}});
  EXPECT_EQ(wrong["status"], Json(400)) << "by which the client marks the code as wrong";
  EXPECT_FALSE(wrong["message"].toText().empty());
  const auto mayBeAsked = [&] {
    return player.load()["config"]["can_show_submit_phone_number_popup"].toBool();
  };
  EXPECT_TRUE(mayBeAsked());
  // The wrong guess above has not used up the code, which is still that of the last letter.
  player.data(own + "/verify", {{"phone_number", "0501234567"}, {"otp", lastWord()}});
  EXPECT_FALSE(mayBeAsked());

  PlayerClient other(server.settings());
  other.data("/auth/generate_otp", {{"phone_number", "0501234567"}});
  auto code = lastWord();
  auto form = [](const std::string& code, const std::string& device = "") {
    return PlayerClient::Form{{"phone_number", "0501234567"}, {"password", code}, {"UDID", device}};
  };
  // The id shows that the code leads into the account that confirmed the number, and not into a
  // new one.
  EXPECT_EQ(other.data("/player/login", form(code, "hers"))["player"]["id"].toInt64(), player.id);
  for (const std::string device : {"", "another"})
    EXPECT_FALSE(other.refusal("/player/login", form(code, device)).empty()) << "a code is good for one";

  other.data("/auth/generate_otp", {{"phone_number", "0501234567"}});
  // Ten wrong guesses count for the number and not for one code: asking again afterwards doesn't
  // start the count anew.
  for (int i = 0; i < 10; ++i) EXPECT_FALSE(other.refusal("/player/login", form("guess")).empty());
  other.data("/auth/generate_otp", {{"phone_number", "0501234567"}});
  EXPECT_FALSE(other.refusal("/player/login", form(lastWord())).empty()) << "too many guesses";
}

TEST_F(Account, TokensAreRenewedAsOftenAsNeeded) {
  server.endTokens();
  // The path doesn't matter, as long as it needs a token that is still valid.
  player.post("/player/friends");
  EXPECT_EQ(player.status(), 401);
  // Requests refused at the same moment each renew with the same token.
  for (int i = 0; i < 2; ++i) {
    // The player's own refresh token isn't replaced in this loop, so the second round sends the
    // one that has already been used.
    auto renewed = player.post("/player/token/refresh", {{"refresh_token", player.refreshToken}});
    // A new client has no other token, so its load can succeed through the renewed one alone.
    PlayerClient device(server.settings());
    device.accessToken = renewed["access_token"].toText();
    EXPECT_EQ(device.load()["player"]["id"].toInt64(), player.id);
  }
  auto forged = player.refreshToken;
  // One changed bit in the middle leaves the length as it was, so the refusal can't come from
  // that.
  forged[forged.size() / 2] ^= 1;
  // An access token is no refresh token, though it comes from the same server.
  for (const auto& token : {forged, player.accessToken, std::string()})
    EXPECT_FALSE(player.refusal("/player/token/refresh", {{"refresh_token", token}}).empty());
}

// A guest has no password to sign in with, so the refresh token from the registration has to work
// after a thousand days too.
TEST_F(WorldTest, AGuestComesBackHoweverLate) {
  const auto guest = post("/player/register/fast")["data"];
  auto renew = [&] {
    return post("/player/token/refresh", Json::object({{"refresh_token", guest["refresh_token"]}}));
  };
  Clock::advance(1000 * 86400.0);
  const auto token = renew()["access_token"].toText("");
  EXPECT_EQ(post("/player/load", Json::object(), token)["data"]["player"]["id"], guest["player"]["id"]);

  // From here on the player has another way in, and the same old token no longer renews.
  post("/player/profile/edit",
       Json::object({{"new_password", "secret7"}, {"confirm_new_password", "secret7"}}), token);
  EXPECT_FALSE(renew()["status"].toBool()) << "whoever has a password signs in again";
}

TEST_F(Account, ANewPasswordEndsTheOtherDevices) {
  finishSignUp();
  PlayerClient tablet(server.settings());
  auto signedIn = tablet.data("/player/login", credentials("نورة_7", "first secret"));
  tablet.refreshToken = signedIn["refresh_token"].toText();
  // Uses the client's refresh token as it stands and keeps nothing of the reply. An empty refusal
  // means that it was renewed.
  auto renews = [](PlayerClient& device) {
    return device.refusal("/player/token/refresh", {{"refresh_token", device.refreshToken}}).empty();
  };
  // Shows that the token was good before the change, so that the later refusal is due to the new
  // password.
  EXPECT_TRUE(renews(tablet));
  tablet.accessToken = signedIn["access_token"].toText();
  tablet.load();
  player.load();
  player.data("/player/profile/edit", {{"current_password", "first secret"},
                                       {"new_password", "second secret"},
                                       {"confirm_new_password", "second secret"}});
  EXPECT_FALSE(renews(tablet));
  EXPECT_TRUE(renews(player));
  // The player's event is awaited first. By then the tablet would have had its copy too, so a
  // tenth of a second is enough to find that it hears nothing.
  server.send(player.id, 101, Json::object({{"text", "hello"}}));
  EXPECT_FALSE(player.event(101).isNull());
  EXPECT_FALSE(tablet.hears(101, 0.1));
}

TEST_F(Account, AnAccountWhoseReplyWasLostIsCreatedAgain) {
  server.loseReply("/player/profile/edit");
  player.post("/player/profile/edit", {{"username", "Noura"},
                                       {"current_password", ""},
                                       {"new_password", "first secret"},
                                       {"confirm_new_password", "first secret"}});
  EXPECT_EQ(player.status(), 0);
  // The same form again, with an empty current password, although the server has already set the
  // new one. It has to be accepted, because the client can't know that the first request arrived.
  player.data("/player/profile/edit", {{"username", "Noura"},
                                       {"current_password", ""},
                                       {"new_password", "first secret"},
                                       {"confirm_new_password", "first secret"}});
  player.data("/player/login", credentials("Noura", "first secret"));
}

TEST_F(Account, NamesAreReadAsPeopleReadThem) {
  const std::string name = "شب\u200Cبخیر", password = "می\u200Cخوانم";  // with half-spaces
  // The space at the end is not kept: the logins below bring back the name without it.
  player.data("/player/profile/edit", {{"username", name + " "},
                                       {"current_password", ""},
                                       {"new_password", password},
                                       {"confirm_new_password", password}});
  PlayerClient other(server.settings());
  // Spaces around the name and a half-space left out are forgiven, while the reply shows the name
  // as it was first written.
  for (const auto& typed : {name, " " + name + " ", std::string("شببخیر")})
    EXPECT_EQ(other.data("/player/login", credentials(typed, password))["player"]["name"].toText(""), name);
  other.signUp();
  // A half-space missing or put elsewhere doesn't make a new name.
  for (const auto& copy : {std::string("شببخیر"), "\u200C" + name, name + "\u200C"})
    EXPECT_FALSE(other.refusal("/player/profile/edit", {{"username", copy}}).empty()) << copy;
  // Without the half-spaces just one letter is left.
  EXPECT_FALSE(other.refusal("/player/profile/edit", {{"username", "a\u200C\u200C"}}).empty());
  EXPECT_EQ(other.data("/player/search", {{"query", "شببخیر"}})["players"].size(), 1u);
  // Holds a sign that turns the writing direction and a space without width. Both are dropped, and
  // the name is still accepted.
  other.data("/player/profile/edit", {{"username", "A\u202Em\u200Bal"}});
  EXPECT_EQ(other.load()["player"]["name"], "Amal") << "without signs that nobody sees";
  PlayerClient third(server.settings());
  third.signUp();
  for (const char* sign : {"\u00AD", "\u034F", "\u061C", "\u115F", "\u17B4", "\u180B", "\u200D", "\u2800",
                           "\u3164", "\uFE0F", "\uFFA0", "\U000E0041"}) {
    // Next to "Amal", which is taken, such a sign must not make a name that looks the same.
    EXPECT_FALSE(third.refusal("/player/profile/edit", {{"username", std::string("Amal") + sign}}).empty())
        << sign;
    // Here no other name is in the way, so the refusal shows that these signs alone don't make up
    // a name.
    EXPECT_FALSE(
        third.refusal("/player/profile/edit", {{"username", std::string(sign) + sign + sign}}).empty())
        << sign;
  }
}

TEST_F(Account, AnotherKeyboardLeadsInToo) {
  // Written with the Persian yeh and Persian digits. Below, an Arabic yeh and Arabic or Latin
  // digits have to lead to the same account, and the password is typed with Latin digits as well.
  const std::string name = "علی۷", password = "کلید۱۲۳۴";
  player.data("/player/profile/edit", {{"username", name},
                                       {"current_password", ""},
                                       {"new_password", password},
                                       {"confirm_new_password", password}});
  PlayerClient other(server.settings());
  for (const char* typed : {"علی7", "علي٧", "علی۷"})
    EXPECT_EQ(other.data("/player/login", credentials(typed, "کلید1234"))["player"]["name"], name) << typed;
  other.signUp();
  // What is the same for the login is the same for a new name too, so this one is taken.
  EXPECT_FALSE(other.refusal("/player/profile/edit", {{"username", "علي7"}}).empty());
  EXPECT_EQ(other.data("/player/search", {{"query", "علي7"}})["players"].size(), 1u);
}

TEST_F(Account, ConfirmedNumbersAndAddressesPayOnce) {
  PlayerClient other(server.settings());
  other.signUp();
  auto coins = [](PlayerClient& who) { return who.load()["player"]["coin"].toInt(); };
  // Asks for the code and confirms with it at once, before another letter can take its place.
  auto confirmPhone = [&](PlayerClient& who, const std::string& number) {
    const auto own = "/users/" + std::to_string(who.id) + "/phone_number";
    who.data(own, {{"phone_number", number}});
    who.data(own + "/verify", {{"phone_number", number}, {"otp", lastWord()}});
  };
  // Does what the page behind the letter's link would do: the last word is the link, and what
  // follows its last equals sign is the proof.
  auto link = [&](PlayerClient& who, const std::string& address) {
    who.data("/player/profile/edit", {{"email", address}});
    const auto letter = lastWord();
    EXPECT_NE(letter.find("/pages/email.html?lang=ar&player=" + std::to_string(who.id)), letter.npos);
    return PlayerClient::Form{{"player", std::to_string(who.id)},
                              {"proof", letter.substr(letter.rfind('=') + 1)}};
  };
  const int before = coins(player), theirs = coins(other);
  confirmPhone(player, "0501234567");
  EXPECT_EQ(coins(player), before + 300);
  // Another number of the same player pays nothing, and the first one becomes free for the next
  // line.
  confirmPhone(player, "0507654321");
  confirmPhone(other, "0501234567");  // free again, but paid for
  EXPECT_EQ(coins(player), before + 300);
  EXPECT_EQ(coins(other), theirs);

  const auto first = link(player, "noura@example.com");
  EXPECT_FALSE(
      other.refusal("/player/email/confirm", {{"player", first.at("player")}, {"proof", "a"}}).empty());
  EXPECT_FALSE(player.load()["player"]["is_email_verified"].toBool());
  // The request comes from the other client, but the coins go to the player named in the form, as
  // the sum at the end shows.
  EXPECT_EQ(other.data("/player/email/confirm", first)["reward"], Json(200)) << "whoever has the letter";
  EXPECT_EQ(other.data("/player/email/confirm", first)["reward"], Json(0));
  EXPECT_TRUE(player.load()["player"]["is_email_verified"].toBool());
  // A new address has to be confirmed again, though its reward is already down to 0.
  const auto second = link(player, "noura@example.org");
  EXPECT_EQ(player.load()["config"]["email_verification_reward"], Json(0));
  EXPECT_FALSE(player.load()["player"]["is_email_verified"].toBool());
  EXPECT_FALSE(other.refusal("/player/email/confirm", first).empty())
      << "of an address that is no longer hers";
  EXPECT_EQ(other.data("/player/email/confirm", second)["reward"], Json(0));
  // The first address is free again, but it has been paid for, and capitals don't make it a new
  // one.
  EXPECT_EQ(other.data("/player/email/confirm", link(other, "Noura@example.com"))["reward"], Json(0));
  // 300 for the first number and 200 for the first address, with nothing for all that followed.
  EXPECT_EQ(coins(player), before + 500);
}

TEST_F(Account, NoSecretReachesTheLog) {
  finishSignUp();
  player.data("/player/password/forgot", {{"username_or_email", "noura@example.com"}});
  player.post("/player/login", credentials("نورة_7", "first secret"));
  auto log = server.log();
  // An empty log would pass the search below, so it first has to show that the login was written
  // down.
  EXPECT_NE(log.find("/player/login"), std::string::npos);
  // The last word is the password from the letter.
  for (const auto& secret : {std::string("first secret"), lastWord(), player.accessToken, player.chatToken})
    EXPECT_EQ(log.find(secret), std::string::npos);
}

TEST_F(Account, AnUpdateCanBeForced) {
  server.offerUpdate(true);
  auto reply = player.post("/player/load");
  // Both flags stand at the top of the reply, beside its data.
  EXPECT_TRUE(reply["new_update"].toBool(false));
  EXPECT_TRUE(reply["force_update"].toBool(false));
}
