/*
 * Shows the player's account and sends changes to it through LocalPlayer. Setup fills the page
 * with the three Show methods, which read LocalPlayer and can run again: replies about the name,
 * the e-mail address and the phone number lead back to them. The phone part uses one field for
 * both number and code, and the shared PhoneNumberTimer holds the wait before another code can be
 * sent. The e-mail part has a routine that waits until the address is confirmed.
 */
#include "features/settings/user_profile_page.h"

#include "analytics/analytics_manager.h"
#include "config/server_flags.h"
#include "core/account_rules.h"
#include "core/json_util.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "core/text/utf16.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/avatar_controller.h"
#include "ui/fault_list.h"
#include "ui/phone_number_timer.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<UserProfilePage> type("UserProfilePage");

constexpr size_t kCodeLength = 4;
constexpr int kResendAfter = 60;  // seconds

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

void tellWhyNot(const Json& reply) { tell("Error", LinkPopup::MessageOf(reply)); }

// The server's own words, if it has any.
std::string messageOf(const Json& reply, const char* otherwise) {
  const Json& message = reply["message"];
  return JsonUtil::IsNullOrEmpty(message) ? GetText(otherwise) : message.toText("");
}

std::string withCodeLength(const char* key) {
  return GetText(key, {{"$$digit", std::to_string(kCodeLength)}});
}

void LogChange(const char* what) {
  AnalyticsManager::LogParamedEvent(
      "EditUserAccount", {{"PlayerId", me().id}, {"PlayerLvl", me().level}, {"UserAcountInfoEdited", what}});
}

}  // namespace

void UserProfilePage::Open(Ref<Node> parent) {
  if (auto* page = SceneNavigator::OpenClonedState<UserProfilePage>(SceneFile::shared("user_profile"), parent,
                                                                    {.bars = NoBars}))
    page->Setup();
}

void UserProfilePage::Setup() {
  _avatar->CreateAvatar(*me().avatar);
  emailCoins->setText(std::to_string(ServerFlags::emailVerificationRewardCoins));
  phoneCoins->setText(std::to_string(ServerFlags::phoneNumberRewardCoins));
  ShowUsername();
  ShowEmail();
  ShowPhoneNumber();
}

// Takes up both waits again when the page comes back, as disabled has dropped the timer. An active
// verify button means that the code is being asked for; otherwise there is no countdown to show.
void UserProfilePage::enabled() {
  start(emailConfirmation_);
  if (_sendVerifyCodeButton->active()) ListenToTimer();
}

void UserProfilePage::disabled() { PhoneNumberTimer::GetInstance().StopListening(this); }

// ---- Name

void UserProfilePage::ShowUsername() {
  _changeUsernameButton->setActive(!me().usernameChanged);
  _newUsernameInputField->node().setActive(false);
  _submitInfo->setActive(false);
  _username->node().setActive(true);
  _username->setText(me().username);
}

void UserProfilePage::SetUpChangeUsernameView() {
  _changeUsernameButton->setActive(false);
  _username->node().setActive(false);
  _newUsernameInputField->node().setActive(true);
  _submitInfo->setActive(true);
}

void UserProfilePage::ChangeUsername() {
  const std::string name = trimmed(_newUsernameInputField->text());
  if (name == me().username) return ShowUsername();  // nothing that could be done only once
  // Counts UTF-16 units, not bytes: "é" as one character is 1, and an emoji such as a smiling face
  // is 2. Names of exactly the shortest or longest length pass.
  const size_t length = Utf16::length(name);
  if (length < kShortestName) return tell("Error", GetText("Least_Allowed_Characters"));
  if (length > kLongestName) return tell("Error", GetText("Most_Allowed_Characters"));
  PopupView::Open({.title = GetText("Attention"),
                   .message = GetText("Change_Username_Is_One_Time"),
                   .buttons = {GetText("OK"), GetText("Dont_Want")},
                   .actions = {{this, &UserProfilePage::SubmitUsername}}});
}

// Runs from the popup's first button. The name is read from the field and trimmed again, as
// ChangeUsername doesn't keep it.
void UserProfilePage::SubmitUsername() {
  const Waiting wait(*this);
  me().EditUserProfile({.username = trimmed(_newUsernameInputField->text())},
                       wait.then(&UserProfilePage::OnUsernameChanged), wait.then(tellWhyNot));
}

void UserProfilePage::OnUsernameChanged() {
  // Set before ShowUsername, which reads it to hide the change button; in the other order the
  // button would show again.
  me().usernameChanged = true;
  ShowUsername();
  tell("Attention", GetText("Your_Username_Has_Been_Changed"));
  LogChange("UserName");
}

// ---- Password

std::string UserProfilePage::passwordFaults() const {
  const std::string& fresh = _newPassword->text();
  // Each condition says what is wrong, not what is right. An empty text at the end lets
  // ChangePassword send the request.
  FaultList faults;
  faults.check(_oldPassword->text().empty(), "Info_Is_Not_Compelete");
  faults.check(fresh == me().username, "Username_Password_shouldnt_Be_The_Same");
  faults.check(_newPassword->length() < kShortestPassword, "Least_Allowed_Characters_Password");
  faults.check(fresh != _confirmPassword->text(), "Both_Should_Be_Same");
  return faults.text();
}

void UserProfilePage::ChangePassword() {
  if (const std::string found = passwordFaults(); !found.empty()) return tell("Attention", found);
  const Waiting wait(*this);
  me().EditUserProfile({.currentPassword = _oldPassword->text(),
                        .newPassword = _newPassword->text(),
                        .confirmNewPassword = _confirmPassword->text()},
                       wait.then(&UserProfilePage::OnPasswordChanged), wait.then(tellWhyNot));
}

void UserProfilePage::OnPasswordChanged(const Json& reply) {
  tell("Attention", messageOf(reply, "Your_Password_Has_Been_Changed"), SceneNavigator::Back);
  LogChange("Password");
}

// ---- E-mail address

void UserProfilePage::ShowEmail() {
  const bool confirmed = me().isEmailVerified;
  _emailTitle->setActive(!confirmed);
  _emailCoinImage->setActive(!confirmed && ServerFlags::emailVerificationRewardCoins > 0);
  _ChangeEmailTitle->setActive(confirmed);
  _emailField->setText(me().email);
  // The former wait is stopped first, so that showing the address again, as after an edit, doesn't
  // leave two routines waiting for the same flag.
  stop(emailConfirmation_);
  if (!confirmed) emailConfirmation_ = start(showEmailOnceConfirmed());
}

// Waits until isEmailVerified turns true, whoever sets it. By then the address is confirmed, so
// ShowEmail starts no further wait.
Routine UserProfilePage::showEmailOnceConfirmed() {
  co_await until([] { return me().isEmailVerified; });
  ShowEmail();
}

// The player comes back, perhaps from opening the link in the letter.
void UserProfilePage::appFocused(bool focused) {
  // Loading the player again can bring the confirmed flag that the routine from ShowEmail waits
  // for, so nothing is redrawn here.
  if (focused && me().AwaitsEmailConfirmation()) appLink.loadPlayer();
}

void UserProfilePage::EditEmail() {
  const std::string address = trimmed(_emailField->text());
  if (address.empty()) return tell("Error", GetText("Email_Is_Empty"));
  const Waiting wait(*this);
  me().EditUserProfile({.email = address}, wait.then(&UserProfilePage::OnEmailChanged),
                       wait.then(tellWhyNot));
}

void UserProfilePage::OnEmailChanged(const Json& reply) {
  ShowEmail();
  tell("Attention", messageOf(reply, "Email_Confirmation_Text"));
  LogChange("Email");
}

// ---- Phone number

void UserProfilePage::ShowPhoneNumber() {
  // Two numbers give three states. A phoneNumber counts as confirmed and locks the field; without
  // one, a pendingPhoneNumber such as "555" opens the code entry; with neither, the field takes a
  // number.
  const std::string& number = me().phoneNumber;
  const bool confirmed = !number.empty();
  ShowPhoneEntry(!confirmed && !me().pendingPhoneNumber.empty());
  // While the code is asked for, number is empty, so this clears the typed number out of the
  // field.
  _phonenumberField->setText(number);
  _phonenumberField->readOnly = confirmed;
  _sendPhoneNumberButton->setInteractable(!confirmed);
  _phonenumberTitle->setKey(confirmed ? "Phone_Number" : "Confirm_Phone");
  // Has to follow ShowPhoneEntry, which shows the coin whenever no code is asked for, even for a
  // confirmed number.
  if (confirmed) _CoinImage->setActive(false);
  phoneTick->setActive(confirmed);
}

// The player can leave the page, and the game, to read the code.
void UserProfilePage::ShowPhoneEntry(bool ofCode) {
  _phonenumberTitle->node().setActive(!ofCode);
  _CoinImage->setActive(!ofCode);
  _sendPhoneNumberButton->node().setActive(!ofCode);
  _insertCodeTitle->setActive(ofCode);
  _sendVerifyCodeButton->setActive(ofCode);
  _phonenumberField->content = ofCode ? InputField::Content::Digits : InputField::Content::Phone;
  _phonenumberField->placeholder->setText(ofCode ? withCodeLength("Activation_Code")
                                                 : GetText("Phone_Number"));
  // All three start hidden. For the code, ListenToTimer then shows those that fit the remaining
  // time, so this must come before it.
  for (const auto& part : {Ref<Node>(_timer->node()), _sendAgain, _changeNumber}) part->setActive(false);
  ofCode ? ListenToTimer() : PhoneNumberTimer::GetInstance().StopListening(this);
}

void UserProfilePage::ListenToTimer() {
  auto& timer = PhoneNumberTimer::GetInstance();
  timer.StartListening({this, &UserProfilePage::OnTimerTick});
  // Draws the present state at once; until the next tick the clock and both buttons would be
  // hidden.
  OnTimerTick(timer.remaining());
}

void UserProfilePage::OnTimerTick(float remaining) {
  // With 12 seconds remaining the clock shows and the two buttons are hidden; at 0 the clock goes
  // and both are offered.
  const bool waits = remaining > 0;
  _timer->node().setActive(waits);
  _sendAgain->setActive(!waits);
  _changeNumber->setActive(!waits);
  if (waits) _timer->setText(Utils::FormatClock(remaining));
}

void UserProfilePage::EnterPhonnumber() {
  const std::string& number = _phonenumberField->text();
  if (!Utils::IsValidPhoneNumber(number)) return tell("Error", GetText("Invalid_Phonenumber"));
  SendPhoneNumber(number);
}

void UserProfilePage::SendPhoneNumber(const std::string& number) {
  const Waiting wait(*this);
  me().InsertPhoneNumber(number, wait.then(&UserProfilePage::OnPhoneNumberAccepted),
                         wait.then([](const Json& reply) { LinkPopup::Setup(reply, {}, false, true); }));
}

void UserProfilePage::OnPhoneNumberAccepted() {
  // Started before ShowPhoneNumber, which reads the remaining time through ListenToTimer. The
  // other way round, a timer that has run out would offer resending at first.
  PhoneNumberTimer::GetInstance().StartTimer(kResendAfter);
  ShowPhoneNumber();
}

void UserProfilePage::ResendOTP() { SendPhoneNumber(me().pendingPhoneNumber); }

void UserProfilePage::ChangePhoneNumber() {
  // Returns to the number entry, with the last number there to correct. pendingPhoneNumber stays,
  // so opening the page anew leads back to the code.
  ShowPhoneEntry(false);
  _phonenumberField->setText(me().pendingPhoneNumber);
}

void UserProfilePage::EnterVerifyCode() {
  // The field holds the code now; the number it belongs to comes from pendingPhoneNumber. Anything
  // but exactly 4 characters is turned down before a request is made.
  if (_phonenumberField->length() != kCodeLength) return tell("Attention", withCodeLength("Allowed_Chara"));
  const Waiting wait(*this);
  me().VerifyPhoneNumber(_phonenumberField->text(), me().pendingPhoneNumber,
                         wait.then(&UserProfilePage::OnPhoneVerified), wait.then(tellWhyNot));
}

void UserProfilePage::OnPhoneVerified(const Json& reply) {
  PhoneNumberTimer::GetInstance().canCount = false;
  ShowPhoneNumber();
  // A reply without a reward counts as 0 coins, and then no gift is announced.
  if (const int coins = reply["data"]["rewards"]["value"].toInt(0); coins > 0)
    tell("Attention", GetText("gift_alert", {{"$$amount", std::to_string(coins)}}));
  LogChange("OTP");
}

void UserProfilePage::describe(Describe& t) {
  using Page = UserProfilePage;
  t.members<&Page::_avatar, &Page::_username, &Page::_changeUsernameButton, &Page::_submitInfo,
            &Page::_newUsernameInputField, &Page::_emailField, &Page::_emailTitle, &Page::_ChangeEmailTitle,
            &Page::_emailCoinImage, &Page::emailCoins, &Page::_phonenumberField, &Page::_phonenumberTitle,
            &Page::_CoinImage, &Page::phoneTick, &Page::phoneCoins, &Page::_insertCodeTitle,
            &Page::_sendPhoneNumberButton, &Page::_sendVerifyCodeButton, &Page::_sendAgain,
            &Page::_changeNumber, &Page::_timer, &Page::_oldPassword, &Page::_newPassword,
            &Page::_confirmPassword>()
      .handlers<&Page::SetUpChangeUsernameView, &Page::ChangeUsername, &Page::ChangePassword,
                &Page::EditEmail, &Page::EnterPhonnumber, &Page::EnterVerifyCode, &Page::ResendOTP,
                &Page::ChangePhoneNumber>();
}

}  // namespace velmora
