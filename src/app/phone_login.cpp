/*
 * Runs one page in two modes around a single submit button, whose action and caption change with
 * the step. In phone mode ResetPhoneStep makes the button send a code, ShowCodeStep makes it log
 * in, and changing the number leads back to the first step. In recovery mode the same button hands
 * the account name to LocalPlayer. Requests return through callbacks wrapped by a Waiting, and the
 * countdown coroutine decides when resending, changing the number and going back are possible
 * again.
 */
#include "app/phone_login.h"

#include "config/app_constants.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "net/login_otp_request.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<RecoveryAndLoginByPhoneController> type("RecoveryAndLoginByPhoneController");

constexpr size_t kPhoneLength = 11, kCodeLength = 4;
constexpr int kResendAfter = 60;  // seconds

}  // namespace

void RecoveryAndLoginByPhoneController::Setup(bool phoneMode) {
  SetMode(phoneMode);
  if (versionText) versionText->setText(AppConstants::appVersion);
}

void RecoveryAndLoginByPhoneController::SetMode(bool phoneMode) {
  sceneTitleText->setKey(phoneMode ? "Login_By_Phone_Number" : "Recover_Password");
  phoneNumberInput->node().setActive(phoneMode);
  emailOrUsernameInput->node().setActive(!phoneMode);
  // Needed in both modes, as it also stops a countdown and unlocks the back button from an earlier
  // visit. It gives the submit button its phone action and disables it, so the recovery settings
  // below have to come after it.
  ResetPhoneStep();
  if (phoneMode) return;
  submitOrSendCodeText->setKey("Recover_Password");
  submitOrSendCodeButton->setInteractable(true);
  submitOrSendCodeButton->click = {this, &RecoveryAndLoginByPhoneController::SubmitRecovery};
}

void RecoveryAndLoginByPhoneController::lockBack(bool locked) {
  backButton->setInteractable(!locked);
  SceneNavigator::LockBack(*this, locked);
}

void RecoveryAndLoginByPhoneController::refuse(const std::string& message) { tell("Error", message); }

void RecoveryAndLoginByPhoneController::OnPhoneInputFieldValueChanged() {
  submitOrSendCodeButton->setInteractable(!phoneNumberInput->text().empty());
}

void RecoveryAndLoginByPhoneController::OnSendOTPButtonClick() {
  // The length is all that is tested before the request: with 10 or 12 characters the player gets
  // a message and nothing is sent.
  if (phoneNumberInput->length() != kPhoneLength)
    return refuse(GetText("Phone_Number_Allowed_Characters", {{"$$digit", std::to_string(kPhoneLength)}}));
  const Waiting wait(*this);
  LoginOtpRequest::RequestOTP(phoneNumberInput->text(),
                              wait.then(&RecoveryAndLoginByPhoneController::ShowCodeStep),
                              wait.then(&RecoveryAndLoginByPhoneController::OnRequestFailure));
}

void RecoveryAndLoginByPhoneController::OnRequestFailure(const Json& reply) { LinkPopup::Setup(reply); }

void RecoveryAndLoginByPhoneController::ShowCodeStep() {
  verifiedTick->setActive(true);
  OTPInput->node().setActive(true);
  resendOTPButton->node().setActive(true);
  changePhoneNumberButton->node().setActive(false);
  resendOTPTimerText->node().setActive(true);
  // LoginWithOtp reads the number from this field again, so it must stay the one that the code was
  // sent to.
  phoneNumberInput->readOnly = true;
  resendOTPButton->setInteractable(false);
  lockBack(true);
  submitOrSendCodeButton->click = {this, &RecoveryAndLoginByPhoneController::LoginWithOtp};
  submitOrSendCodeText->setKey("Login");
  // A countdown that is still running has to end first: two of them would write to the same label,
  // and the older one would unlock the page too early.
  stop(countdown_);
  countdown_ = start(RunResendCountdown(kResendAfter));
}

Routine RecoveryAndLoginByPhoneController::RunResendCountdown(int seconds) {
  while (seconds > 0) {
    // Counts down before it shows the time: from 60 the label starts at 59, and it stands at 0 for
    // the last second before the buttons come back.
    resendOTPTimerText->setText(Utils::FormatRemainingTime(--seconds, 4));
    // The namespace is needed because the parameter of the same name hides the function.
    co_await velmora::seconds(1);
  }
  resendOTPButton->setInteractable(true);
  lockBack(false);
  changePhoneNumberButton->node().setActive(true);
  resendOTPTimerText->node().setActive(false);
}

void RecoveryAndLoginByPhoneController::OnChangePhoneButtonClick() { ResetPhoneStep(); }

void RecoveryAndLoginByPhoneController::ResetPhoneStep() {
  phoneNumberInput->setText("");
  OTPInput->setText("");
  verifiedTick->setActive(false);
  OTPInput->node().setActive(false);
  resendOTPButton->node().setActive(false);
  resendOTPTimerText->node().setActive(false);
  changePhoneNumberButton->node().setActive(false);
  phoneNumberInput->readOnly = false;
  resendOTPButton->setInteractable(false);
  lockBack(false);
  submitOrSendCodeButton->click = {this, &RecoveryAndLoginByPhoneController::OnSendOTPButtonClick};
  submitOrSendCodeText->setKey("Send_OTP");
  // The phone field is empty by now, so this disables the submit button until a number is typed.
  OnPhoneInputFieldValueChanged();
  // A countdown left running would later show the button for changing the number, though the page
  // is back at its first step.
  stop(countdown_);
}

void RecoveryAndLoginByPhoneController::LoginWithOtp() {
  const size_t length = OTPInput->length();
  // No code at all gets a message of its own; 1 to 3 characters, or more than 4, get the one about
  // the length.
  if (length != kCodeLength) return refuse(GetText(length == 0 ? "Code_Is_Empty" : "OTP_Allowed_Characters"));
  loginController->LoginRequest(phoneNumberInput->text(), OTPInput->text(), LoginType::PhoneNumber);
}

void RecoveryAndLoginByPhoneController::SubmitRecovery() {
  // Trimmed first, so that a name of nothing but spaces is refused like an empty one.
  const std::string account = trimmed(emailOrUsernameInput->text());
  if (account.empty()) return refuse(GetText("Fill_Username"));
  const Waiting wait(*this);
  LocalPlayer::GetInstance().ForgetPassword(account,
                                            wait.then([] { tell("Success", GetText("Check_Your_Email")); }),
                                            wait.then(&RecoveryAndLoginByPhoneController::OnRequestFailure));
}

void RecoveryAndLoginByPhoneController::describe(Describe& t) {
  using Page = RecoveryAndLoginByPhoneController;
  // All but versionText are used without a test, so the page can't do without them.
  t.members<&Page::sceneTitleText, &Page::submitOrSendCodeText, &Page::resendOTPTimerText,
            &Page::phoneNumberInput, &Page::OTPInput, &Page::emailOrUsernameInput,
            &Page::submitOrSendCodeButton, &Page::changePhoneNumberButton, &Page::resendOTPButton,
            &Page::backButton, &Page::verifiedTick, &Page::loginController>()
      .optional<&Page::versionText>()
      .handlers<&Page::OnSendOTPButtonClick, &Page::OnChangePhoneButtonClick,
                &Page::OnPhoneInputFieldValueChanged>();
}

}  // namespace velmora
