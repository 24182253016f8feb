/*
 * Tests the account page from the player's side: user name, password, email address and phone
 * number, each with its refusals, a lost reply and the prize where there is one. The fixture signs
 * a guest up as Samira and leaves each test on the account page. Codes, links and passing
 * passwords are read from the last letter the server has sent, so a test must fetch one before
 * another letter follows. PlayerClient objects stand for other devices and players that talk to
 * the server without a screen.
 */
#include "core/percent_decoded.h"
#include "support/customer.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

// A player called Samira who has signed up, on the account page.
struct AccountPage : Customer {
  static constexpr const char* kPassword = "first secret";
  static constexpr const char* kMail = "samira@velmora.example";

  explicit AccountPage(const char* language = "ar") : Customer(language) {}
  void SetUp() override {
    Customer::SetUp();
    openAccount();
    // A guest is first told to complete the sign-up. Saving leads away from the page, so it is
    // opened again at the end.
    EXPECT_TRUE(player.sees("You_Should_Complete_You_Sign_Up"));
    press("OK");
    fillInAccount("Samira", kPassword);
    press("Save");
    press("OK");
    openAccount();
  }
  void openAccount() {
    // Works from the main screen as well as from the settings page, where there is no need to go
    // there first.
    if (!player.sees("Settings Page")) press("Settings");
    press("Account");
  }
  void restart() override {
    Customer::restart();
    // Comes back to the account page, so tests can go on where they were. A guest stays where the
    // start has led.
    if (!me().guest) openAccount();
  }
  void use(const char* button) {
    player.scrollTo(button);
    press(button);
  }
  void type(const char* field, std::string_view text) {
    player.scrollTo(field);
    player.type(field, text);
  }
  // What the player reads, and closes.
  void reads(const std::string& text) {
    EXPECT_TRUE(player.sees(text)) << text;
    press("OK");
  }
  std::string lastWord() const {
    auto letter = server.lastLetter();
    // Trailing line breaks are cut first, then what follows the last space is taken: "Your code is
    // 4821\n" gives "4821". Without any space it is the whole letter, because npos + 1 is 0.
    letter.resize(letter.find_last_not_of('\n') + 1);
    return letter.substr(letter.rfind(' ') + 1);
  }
  void typePasswords(std::string_view old, std::string_view fresh, std::string_view repeated) {
    type("Old Password", old);
    type("New Password", fresh);
    type("Repeat Password", repeated);
  }
  // As the page behind the link does.
  static void openLink(PlayerClient& browser, const std::string& link) {
    auto part = [&](const std::string& name) {
      // The 2 stands for "&" and "=", so "&player=" is skipped with 6 + 2 = 8 characters. Both
      // parts must follow an "&" in the link. The value ends at the next "&" or with the link.
      const size_t begin = link.find("&" + name + "=") + name.size() + 2;
      return percentDecoded(link.substr(begin, link.find('&', begin) - begin));
    };
    browser.data("/player/email/confirm", {{"player", part("player")}, {"proof", part("proof")}});
  }
  void look(const std::string& name) { picture("account/" + name); }
};

struct AccountPageIn : AccountPage, testing::WithParamInterface<const char*> {
  AccountPageIn() : AccountPage(GetParam()) {}
  // Hides the one above and puts the language into the name, as in "account/fa_page", so that the
  // three runs don't share their pictures.
  void look(const std::string& name) { picture(std::string("account/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_P(AccountPageIn, ShowsEveryStep) {
  const int before = coins();
  look("page");
  use("Change Username");
  // Joins Arabic script, a zero-width non-joiner, Latin letters in brackets and a Persian digit,
  // so the picture shows how both writing directions get along. The name is declined below and
  // never saved.
  player.type("New Username", "شب‌بخیر (Ali) ۷");
  look("name");
  use("Save Username");
  look("once");
  press("Dont_Want");
  type("Phone", "٠٥٠ ١٢٣ ٤٥٦٧");
  use("Send Number");
  look("code");
  player.step(61);
  look("again");
  // Two mistakes at once, no old password and a repetition that differs, for the picture of the
  // message.
  typePasswords("", "12345", "1234");
  use("Save Password");
  look("password");
  press("OK");
  // The code goes into the same field that held the number before.
  type("Phone", lastWord());
  use("Send Code");
  look("gift");
  press("OK");
  EXPECT_EQ(coins(), before + 300);
  look("confirmed");
}

INSTANTIATE_TEST_SUITE_P(Languages, AccountPageIn, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });

TEST_F(AccountPage, AReminderLeadsHereDaysLater) {
  pass(2 * 24 * 3600);
  // The fixture's own restart would walk to the account page by itself. This one stays where the
  // game starts, so that the reminder can show up and lead there.
  Customer::restart();
  look("reminder");
  reads("Phone_Number");
  type("Phone", "0501234567");
  use("Send Number");
  EXPECT_TRUE(player.sees("Send Code"));
}

TEST_F(AccountPage, ANameIsChangedOnce) {
  PlayerClient other(server.settings());
  other.signUp();
  use("Change Username");
  const auto submit = [&](std::string_view name) {
    player.type("New Username", name);
    press("Save Username");
  };
  // Her present name again is no change, so the button stays and the one change isn't used up.
  submit("Samira");  // after all
  EXPECT_TRUE(player.sees("Change Username"));
  use("Change Username");
  // Two letters are one too few, and the 17 below are one too many. Both are turned down before
  // the question whether she is sure.
  submit("Ab");
  reads("Least_Allowed_Characters");
  submit("Abcdefghijklmnopq");
  reads("Most_Allowed_Characters");
  submit(other.name);
  // This OK answers the question, and the one in reads() closes the server's refusal.
  press("OK");
  reads("هذا الاسم مستخدم. اختر اسما آخر.");
  submit("two words");
  press("OK");
  reads("يتكون اسم المستخدم من 3 إلى 16 حرفا دون فراغات.");

  // The request gets through and only its reply is lost, so the server may have changed the name
  // already. Saving the same name again must still end in success, although a name changes only
  // once.
  server.loseReply("/player/profile/edit");
  submit("سميرة ");
  press("OK");
  reads("network error");
  EXPECT_TRUE(player.sees("سميرة ")) << "what was typed stays";
  press("Save Username");
  press("OK");
  reads("Your_Username_Has_Been_Changed");
  EXPECT_FALSE(player.sees("Change Username"));
  leave();
  leave();
  EXPECT_TRUE(player.sees("سميرة")) << "the main screen";
  restart();
  EXPECT_TRUE(player.sees("سميرة"));
  EXPECT_FALSE(player.sees("Change Username"));
}

TEST_F(AccountPage, ANewPasswordEndsTheOtherSessions) {
  PlayerClient tablet(server.settings());
  const Json there = tablet.data("/player/login", {{"username", "Samira"}, {"password", kPassword}});
  tablet.accessToken = there["access_token"].toText();
  tablet.load();

  // Three mistakes at once: no old password, a new one that equals the user name and a repetition
  // that differs. They must appear in one message, in this order.
  typePasswords("", "Samira", "other");
  use("Save Password");
  reads(Localization::GetText("Info_Is_Not_Compelete") + "\n" +
        Localization::GetText("Username_Password_shouldnt_Be_The_Same") + "\n" +
        Localization::GetText("Both_Should_Be_Same"));
  typePasswords("a guess", "second secret", "second secret");
  use("Save Password");
  reads("كلمة المرور الحالية غير صحيحة.");
  // A wrong guess must leave the tablet's session alone.
  tablet.load();

  server.loseReply("/player/profile/edit");
  // After the lost reply the same form is sent again, with an old password that the server may
  // have replaced by then. The player must be told of the success all the same.
  typePasswords(kPassword, "second secret", "second secret");
  use("Save Password");
  reads("network error");
  use("Save Password");
  reads("Your_Password_Has_Been_Changed");
  EXPECT_FALSE(player.sees("Account Page"));

  // Sent with post and not with data, as the refusal is what is wanted here and its status is
  // looked at next.
  tablet.post("/player/load");
  EXPECT_EQ(tablet.status(), 401) << "at once, not when its token has run out";
  openAccount();
  type("Email", kMail);
  use("Save Email");
  reads("Email_Confirmation_Text");
  // Shows that the phone, unlike the tablet, has kept a session that outlives the change.
  restart();  // still signed in
  EXPECT_EQ(me().username, "Samira");

  const std::string log =
      server.log() + Files::read(Files::dataFolder() + "/analytics/events.log").value_or("");
  // None of the passwords typed here, not even the wrong one, may turn up in the server's log or
  // among the analytics events.
  for (const char* secret : {kPassword, "second secret", "a guess"})
    EXPECT_EQ(log.find(secret), log.npos) << secret;
}

TEST_F(AccountPage, AnAddressIsConfirmedByItsLetter) {
  PlayerClient other(server.settings());
  other.signUp();
  // Another player takes this address first, so that Samira is refused it below.
  other.data("/player/profile/edit", {{"email", "taken@velmora.example"}});
  const int before = coins();
  use("Save Email");
  reads("Email_Is_Empty");
  for (const auto& [address, why] :
       {std::pair{"nobody", "البريد الإلكتروني غير صحيح."},
        std::pair{"taken@velmora.example", "هذا البريد الإلكتروني مسجل في حساب آخر."}}) {
    type("Email", address);
    use("Save Email");
    reads(why);
    EXPECT_TRUE(player.sees(address));
  }
  server.loseReply("/player/profile/edit");
  type("Email", kMail);
  use("Save Email");
  reads("network error");
  press("Save Email");
  reads("Email_Confirmation_Text");
  EXPECT_TRUE(player.sees("Confirm_Email"));

  // The player leaves the game for the letter, and comes back.
  for (int opened = 0; opened < 2; ++opened) openLink(other, lastWord());
  // Coming back into focus is what makes the game learn of the confirmation, which happened in the
  // browser.
  Stage::get().focus(true);
  player.settle();
  EXPECT_TRUE(player.sees("Change_Email"));
  // The link was opened twice, but the 200 coins come once.
  EXPECT_EQ(coins(), before + 200);
  use("Save Email");
  reads("هذا البريد مؤكد من قبل.");

  type("Email", "new@velmora.example");
  use("Save Email");
  reads("Email_Confirmation_Text");
  EXPECT_TRUE(player.sees("Confirm_Email"));
  AppConstants::rateUsShouldShow = true;  // that comes first
  leave();
  leave();
  openLink(other, lastWord());
  Stage::get().focus(true);
  player.see("RateUp_ItsGood");
  // Closes the question about a rating. Only then is the new address looked at, which must be
  // known as confirmed even though that window came first.
  leave();
  EXPECT_TRUE(me().isEmailVerified);
  EXPECT_EQ(coins(), before + 200) << "once";

  openAccount();
  type("Email", "newer@velmora.example");
  use("Save Email");
  reads("Email_Confirmation_Text");
  // Leaves only the account page, so the settings page still covers the main screen when the focus
  // returns.
  leave();
  openLink(other, lastWord());
  Stage::get().focus(true);  // on a page over the main screen
  leave();
  EXPECT_TRUE(me().isEmailVerified);
}

TEST_F(AccountPage, APhoneNumberIsConfirmedByACode) {
  const std::string taken = "0507654321", number = "050-123 4567";
  PlayerClient other(server.settings());
  other.signUp();
  const std::string path = "/users/" + std::to_string(other.id) + "/phone_number";
  other.data(path, {{"phone_number", taken}});
  // The other player confirms the number with the code just sent, which makes it taken for Samira.
  other.data(path + "/verify", {{"phone_number", taken}, {"otp", lastWord()}});

  const int before = coins();
  type("Phone", "12");
  use("Send Number");
  reads("Invalid_Phonenumber");
  type("Phone", taken);
  use("Send Number");
  EXPECT_TRUE(player.sees("CallSupport"));
  reads("رقم الهاتف مسجل في حساب آخر.");
  const std::string own = "/users/" + std::to_string(me().id) + "/phone_number";
  server.loseReply(own);
  // The same digits as in `number`, typed as Arabic ones. The page is expected to show them as
  // Latin digits and to leave the hyphen and the space as they were.
  type("Phone", "٠٥٠-١٢٣ ٤٥٦٧");
  use("Send Number");
  reads("network error");
  EXPECT_TRUE(player.sees(number)) << "what was typed stays";
  press("Send Number");
  EXPECT_TRUE(player.sees("Enter_Sms_Code"));

  // The game is killed while the player reads the code, which is too old by then.
  const std::string old = lastWord();
  restart();
  EXPECT_TRUE(player.sees("Enter_Sms_Code"));
  // One second more than five minutes, after which the code from before the restart must be
  // refused.
  server.letPass(301);
  type("Phone", old);
  use("Send Code");
  reads("الرمز غير صحيح أو انتهت صلاحيته.");
  use("Change Number");
  EXPECT_TRUE(player.sees(number));
  use("Send Number");
  // Sending the number again starts a new wait, so the button is missing until the 61 seconds have
  // gone by.
  EXPECT_FALSE(player.sees("Send Again"));
  player.step(61);
  use("Send Again");

  type("Phone", "123");
  use("Send Code");
  reads("عدد الأرقام المطلوب: 4");
  std::string code;  // as an Arabic keyboard types it
  // Arabic digits are two bytes in UTF-8, D9 and then A0 to A9, so "7" becomes D9 A7. The cast is
  // needed because braces don't allow narrowing from int to char.
  for (const char digit : lastWord()) code += {'\xD9', static_cast<char>('\xA0' + digit - '0')};
  server.loseReply(own + "/verify");
  type("Phone", code);
  use("Send Code");
  reads("network error");
  // The same code once more after the lost reply must still bring the prize, and the balance below
  // shows that it was paid only once.
  use("Send Code");
  reads("حصلت على 300 عملة.");
  EXPECT_EQ(coins(), before + 300);
  EXPECT_FALSE(player.sees("Enter_Sms_Code"));
  restart();
  EXPECT_EQ(coins(), before + 300);
  // After a restart the number is shown in its plain form, without hyphen and space.
  EXPECT_TRUE(player.sees("0501234567"));
}

TEST_F(AccountPage, GoesOnWhereItWasWhenALinkHasLedElsewhere) {
  type("Email", kMail);
  use("Save Email");
  reads("Email_Confirmation_Text");
  // Taken now, because the code for the phone number will be the last letter after the next step.
  const std::string letter = lastWord();
  type("Phone", "050-123 4567");
  use("Send Number");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!WELCOME");
  player.settle();
  EXPECT_TRUE(player.sees("WELCOME"));
  leave();
  // Leaving the page that the link has opened leads back to the step where the code is awaited,
  // not to an empty form.
  EXPECT_TRUE(player.sees("Enter_Sms_Code"));
  player.step(61);
  EXPECT_TRUE(player.sees("Send Again"));

  PlayerClient browser(server.settings());
  openLink(browser, letter);
  Stage::get().focus(true);
  player.settle();
  player.scrollTo("Save Email");
  // The address is confirmed while the phone number still waits for its code, and neither may
  // disturb the other.
  EXPECT_TRUE(player.sees("Change_Email"));

  player.scrollTo("Send Again");
  // A bare tap without settling, so that the request is still under way when the game is killed.
  player.tap("Send Again");
  restart();  // before the reply is there
  EXPECT_TRUE(player.sees("Enter_Sms_Code"));
}

TEST_F(AccountPage, AForgottenPasswordIsReplaced) {
  type("Email", kMail);
  use("Save Email");
  reads("Email_Confirmation_Text");
  const int64_t id = me().id;

  TemporaryFolder otherPhone;
  close();
  // An empty folder stands for a second phone: no session is stored there, so the game offers to
  // sign in. It is set while the game is closed, and the first phone's files stay in their own
  // folder.
  Files::setHome(otherPhone.path());
  open();
  player.see("Have_Account");
  player.settle();
  press("Have_Account");
  press("Forgot_Password");
  player.type("Username_Or_Email", kMail);
  press("Submit Button");
  reads("Check_Your_Email");
  leave();
  const std::string passing = lastWord();
  const auto logIn = [&](const std::string& password) {
    player.type("Username Field", "Samira");
    player.type("Password Field", password);
    press("Login Button");
  };
  logIn(passing);
  seeMainScreen();
  // The same account as before and not a new guest.
  EXPECT_EQ(me().id, id);
  openAccount();
  // The password from the letter now counts as the old one.
  typePasswords(passing, "second secret", "second secret");
  use("Save Password");
  reads("Your_Password_Has_Been_Changed");
  PlayerClient tablet(server.settings());
  // Neither the passing password nor the forgotten one may open the account any longer.
  for (const std::string& former : {passing, std::string(kPassword)})
    EXPECT_FALSE(tablet.refusal("/player/login", {{"username", "Samira"}, {"password", former}}).empty());
  tablet.data("/player/login", {{"username", "Samira"}, {"password", "second secret"}});

  // The first phone has to sign in again.
  close();
  // Back to the first phone's files, whose session was ended by the new password.
  Files::setHome(home.path());
  open();
  player.see("سجل الدخول مرة أخرى.");
}
