/*
 * Drives a popup with two separate forms: one gives the account a name, a password and perhaps an
 * email, the other ties a phone number to it by a code sent as SMS. Each checks its input here
 * first and then asks LocalPlayer, whose answer comes back to a success or a failure method. Only
 * the first form sets registered_, on which the caller's onClose depends. The phone form moves
 * from number to code and back, led by the shared PhoneNumberTimer.
 */
#include "app/fast_registration.h"

#include "analytics/analytics_manager.h"
#include "core/account_rules.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "model/local_player.h"
#include "ui/phone_number_timer.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<FastRegisterController> type("FastRegisterController");

constexpr size_t kPhoneLength = 11, kCodeLength = 4;
constexpr int kResendAfter = 60;  // seconds

// Puts the count in place of $$digit in the translated text, so that the message and the check use
// the same constant.
std::string withDigits(const char* key, size_t count) {
  return GetText(key, {{"$$digit", std::to_string(count)}});
}

}  // namespace

void FastRegisterController::Open(Action onClose) {
  auto& original = SceneFile::shared("fast_registration").need<FastRegisterController>();
  // Works on a clone, so the shared original stays as loaded. If no popup opens, onClose is
  // dropped without being called.
  if (auto* popup = SceneNavigator::OpenClonedPopup(&original, nullptr)) popup->OpenPopup(std::move(onClose));
}

void FastRegisterController::OpenPopup(Action onClose) {
  phoneNumberInput->node().setActive(false);
  submitPhoneNumberBtn->node().setActive(false);
  if (!LocalPlayer::GetInstance().phoneNumber.empty()) ShowRegisteredPhone();
  if (onClose) onClose_ = onClose.pinned();
  // Gives the submit button its shade for the fields as they are at the start, before anything is
  // typed.
  CheckInputStrings();
}

void FastRegisterController::ClosePopup() {
  // The caller hears of the closing only after a successful registration; a confirmed phone number
  // alone doesn't count. The action is emptied afterwards, so a second close can't run it again.
  if (registered_) onClose_();
  onClose_ = {};
  SceneNavigator::BackFrom(*this);
}

// The timer is shared and can outlast this popup, so it must not go on calling a popup that is no
// longer active.
void FastRegisterController::disabled() { PhoneNumberTimer::GetInstance().StopListening(this); }

// ---- Name and password

void FastRegisterController::CheckInputStrings() {
  // Spaces are taken out of the field itself, so "ali reza" becomes "alireza" in front of the
  // player, and the later checks and the request see the same name.
  std::string name = usernameInput->text();
  replaceAll(name, " ", "");
  usernameInput->setText(name);
  const bool complete =
      !name.empty() && !passwordInput->text().empty() && !passwordConfirmationInput->text().empty();
  // It can be pressed all the same, and then says what is missing.
  Button::Colors colors = submitBtn->colors();
  colors.normal = colors.highlighted = colors.pressed = Color().withAlpha(complete ? 1 : 0.5f);
  submitBtn->setColors(colors);
}

// Returns an empty string when all is well, one message when all three fields are empty, and
// otherwise a line for each fault. With only the confirmation filled in, that makes three: no
// name, no password, and passwords that differ.
std::string FastRegisterController::faults() const {
  const std::string &name = usernameInput->text(), &password = passwordInput->text();
  // The lengths come from the fields and not from text().size(), which counts bytes: a letter
  // outside ASCII takes more than one in UTF-8.
  const size_t nameLength = usernameInput->length(), passwordLength = passwordInput->length();
  if (name.empty() && password.empty() && passwordConfirmationInput->text().empty())
    return GetText("Fill_first_3rd_fileds");
  std::string found;
  auto check = [&](bool fault, const char* key) {
    if (fault) found += (found.empty() ? "" : "\n") + GetText(key);
  };
  check(name.empty(), "Fill_Username");
  // Without the test for an empty name, two empty fields would also be reported as a name equal to
  // its password.
  check(!name.empty() && name == password, "Username_Password_shouldnt_Be_The_Same");
  check(nameLength > kLongestName, "Most_Allowed_Characters");
  check(nameLength > 0 && nameLength < kShortestName, "Least_Allowed_Characters");
  check(password.empty(), "Fill_Password");
  check(passwordLength > 0 && passwordLength < kShortestPassword, "Least_Allowed_Characters_Password");
  check(password != passwordConfirmationInput->text(), "Not_Same_Passwords");
  return found;
}

void FastRegisterController::SubmitFastRegister() {
  if (const std::string found = faults(); !found.empty()) {
    AnalyticsManager::LogParamedEvent("RegisterUserPasswordNotGoodEnough", {{"Reason", found}});
    return tell("Error", found);
  }
  const Waiting wait(*this);
  // The email is optional: faults() doesn't look at it, and it is only trimmed before it is sent.
  LocalPlayer::GetInstance().EditUserProfile({.username = usernameInput->text(),
                                              .email = trimmed(emailInput->text()),
                                              .newPassword = passwordInput->text(),
                                              .confirmNewPassword = passwordConfirmationInput->text()},
                                             wait.then(&FastRegisterController::OnRegistered),
                                             wait.then(&FastRegisterController::OnRegistrationFailed));
}

void FastRegisterController::OnRegistered() {
  const auto& player = LocalPlayer::GetInstance();
  if (!emailInput->text().empty())
    AnalyticsManager::LogParamedEvent(
        "UserInfoRegistrationSuccess",
        {{"PlayerID", player.id}, {"InfoType", "Email"}, {"InfoValue", player.email}});
  // Set before the message, whose action is ClosePopup: that reads the flag to decide whether to
  // call onClose_.
  registered_ = true;
  tell("Success", GetText("Edit_User_Profile_Success"), {this, &FastRegisterController::ClosePopup});
}

void FastRegisterController::OnRegistrationFailed(const Json& reply) {
  if (!reply["message"].empty()) tell("Error", reply["message"].toText(""));
}

// ---- Phone number

void FastRegisterController::SubmitPhoneNumber() {
  // The same button has two jobs. Once the countdown has run out it no longer submits but clears
  // the number for another try.
  if (phoneEditMode_) return EditPhoneNumber();
  std::string found;
  // An empty field gets both messages, as its length of 0 isn't 11 either. The form of the number
  // is tested only when the length is right.
  if (phoneNumberInput->text().empty()) found = GetText("Phone_Is_Empty") + "\n";
  if (phoneNumberInput->length() != kPhoneLength) found += withDigits("Allowed_Chara", kPhoneLength);
  if (!found.empty()) return tell("Error", found);
  if (!Utils::IsValidPhoneNumber(phoneNumberInput->text()))
    return tell("Error", GetText("Invalid_Phonenumber"));
  RequestSms();
}

void FastRegisterController::RequestSms() {
  const Waiting wait(*this);
  LocalPlayer::GetInstance().InsertPhoneNumber(phoneNumberInput->text(),
                                               wait.then(&FastRegisterController::OnSmsSent),
                                               wait.then(&FastRegisterController::OnSmsRequestFailed));
}

void FastRegisterController::OnSmsSent() {
  // Runs for the first SMS and for each one sent again, so every code starts a new wait of 60
  // seconds.
  PhoneNumberTimer::GetInstance().StartTimer(kResendAfter);
  ShowVerificationPanel(true);
}

void FastRegisterController::OnSmsRequestFailed(const Json& reply) {
  tell("Error", reply["message"].empty() ? GetText("Connection_Problem") : reply["message"].toText(""));
}

void FastRegisterController::ShowVerificationPanel(bool show) {
  PhoneNumberTimer::GetInstance().StartListening({this, &FastRegisterController::OnTimerTick});
  phoneNumberVerificationPanel->setActive(show);
  phoneNumberVerifiedIcon->setActive(show);
  // Sets the panel back to a running countdown. A resend needs this too: the panel is already open
  // then, with the resend button showing and perhaps the note about a wrong code.
  resendVerificationCodeBtn->node().setActive(false);
  verificationTimer->node().setActive(true);
  wrongVerificationCodeText->node().setActive(false);
  verificationCodePlaceholderText->setText(withDigits("Activation_Code", kCodeLength));
  if (show) showPhoneButton(1, false);
}

// Of the button's two children only the one at the index `label` is shown: 0 when a number can be
// submitted, 1 from the sending of the code on, first locked and then pressable for editing.
void FastRegisterController::showPhoneButton(int label, bool interactable) {
  for (size_t i = 0; i < 2; ++i)
    submitPhoneNumberBtn->node().child(i)->setActive(static_cast<int>(i) == label);
  submitPhoneNumberBtn->setInteractable(interactable);
}

void FastRegisterController::OnTimerTick(float remaining) {
  // Until zero only the clock changes. At zero the player gets two ways on: have the code sent
  // again, or edit the number.
  if (remaining > 0) return verificationTimer->setText(Utils::FormatClock(remaining));
  verificationTimer->node().setActive(false);
  resendVerificationCodeBtn->node().setActive(true);
  phoneEditMode_ = true;
  showPhoneButton(1, true);
}

void FastRegisterController::EditPhoneNumber() {
  ShowVerificationPanel(false);
  // Must be off again before the next press, or the button would clear the new number instead of
  // submitting it.
  phoneEditMode_ = false;
  phoneNumberInput->setText("");
  showPhoneButton(0, true);
}

void FastRegisterController::ResendVerificationCode() { RequestSms(); }

void FastRegisterController::SubmitVerificationCode() {
  const std::string& code = verificationCodeInput->text();
  if (code.empty()) return tell("Attention", GetText("Code_Is_Empty"));
  if (verificationCodeInput->length() != kCodeLength)
    return tell("Attention", withDigits("Allowed_Chara", kCodeLength));
  const Waiting wait(*this);
  auto& player = LocalPlayer::GetInstance();
  // The number comes from the player's pending one and not from the input field, whose text
  // needn't be the number being confirmed.
  player.VerifyPhoneNumber(code, player.pendingPhoneNumber,
                           wait.then(&FastRegisterController::OnPhoneVerified),
                           wait.then(&FastRegisterController::OnVerifyFailed));
}

void FastRegisterController::OnPhoneVerified() {
  auto& player = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "UserInfoRegistrationSuccess",
      {{"PlayerID", player.id}, {"InfoType", "Phone Nubmer"}, {"InfoValue", player.phoneNumber}});
  ShowRegisteredPhone();
  phoneNumberVerificationPanel->setActive(false);
  PhoneNumberTimer::GetInstance().ResetTimer();
}

void FastRegisterController::OnVerifyFailed(const Json& reply) {
  // Status 400 also shows the note in the panel; the message comes up for every failure, with the
  // connection named as the cause when the reply has none.
  if (reply["status"] == 400) wrongVerificationCodeText->node().setActive(true);
  OnSmsRequestFailed(reply);
}

// Used both after a confirmation and when the popup opens for a player who already has a number.
// It hides the input and its button, so no second number can be entered.
void FastRegisterController::ShowRegisteredPhone() {
  phoneNumberSuccessfulText->setText(LocalPlayer::GetInstance().phoneNumber);
  phoneNumberSuccessfulSubmitPanel->setActive(true);
  phoneNumberInput->node().setActive(false);
  submitPhoneNumberBtn->node().setActive(false);
}

void FastRegisterController::describe(Describe& t) {
  using Popup = FastRegisterController;
  t.members<&Popup::usernameInput, &Popup::passwordInput, &Popup::passwordConfirmationInput,
            &Popup::emailInput, &Popup::submitBtn, &Popup::phoneNumberInput, &Popup::verificationCodeInput,
            &Popup::phoneNumberVerifiedIcon, &Popup::phoneNumberVerificationPanel,
            &Popup::phoneNumberSuccessfulSubmitPanel, &Popup::verificationTimer,
            &Popup::verificationCodePlaceholderText, &Popup::wrongVerificationCodeText,
            &Popup::phoneNumberSuccessfulText, &Popup::submitPhoneNumberBtn,
            &Popup::resendVerificationCodeBtn>()
      .handlers<&Popup::ClosePopup, &Popup::CheckInputStrings, &Popup::SubmitFastRegister,
                &Popup::SubmitPhoneNumber, &Popup::ResendVerificationCode, &Popup::SubmitVerificationCode>();
}

}  // namespace velmora
