/*
 * Asks for agreement to the rules and keeps the answer in Preferences. NeedsRulesAgreement tells
 * whether the popup is needed, ConfirmButtonOnClick stores the agreement, and ClosePopup reads it
 * back to choose between onAgreed_ and leaving the page. The answer therefore has to be stored
 * before the popup closes.
 */
#include "features/factory/factory_rules.h"

#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/tween.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<QuestionFactoryRulesPopupController> type("QuestionFactoryRulesPopupController");

constexpr auto kAgreement = "QFAgreement";  // 0 while the answer is awaited

}  // namespace

bool QuestionFactoryRulesPopupController::NeedsRulesAgreement() {
  if (Preferences::getInt(kAgreement) != 0) return false;
  // Creates the key, without which ConfirmButtonOnClick does nothing.
  Preferences::setInt(kAgreement, 0);
  return true;
}

void QuestionFactoryRulesPopupController::created() {
  agreeToggle->changed.add({this, &QuestionFactoryRulesPopupController::ToggleOnValueChanged});
}

void QuestionFactoryRulesPopupController::OpenPopup(Action onAgreed) {
  onAgreed_ = std::move(onAgreed);
  closing_ = false;
  node().setActive(true);
}

void QuestionFactoryRulesPopupController::ConfirmButtonOnClick() {
  if (!Preferences::has(kAgreement)) return;
  Preferences::setInt(kAgreement, 1);
  ClosePopup();
}

void QuestionFactoryRulesPopupController::ClosePopup() {
  if (std::exchange(closing_, true)) return;  // a second tap must not leave the page below as well
  confirmButton->setInteractable(false);
  Tween::moveLocal(*popupBox, {0, -2100}, slideDuration_)
      .then({this, [](QuestionFactoryRulesPopupController& popup) {
               popup.node().setActive(false);
               // Put back only once the node is hidden, so that the next OpenPopup finds the box
               // in its place.
               popup.popupBox->setLocalPosition({0, 0});
             }});
  // Decided at once, without waiting for the slide to end.
  if (Preferences::getInt(kAgreement) != 0)
    onAgreed_();
  else
    SceneNavigator::Back();
}

void QuestionFactoryRulesPopupController::describe(Describe& t) {
  using Q = QuestionFactoryRulesPopupController;
  t.members<&Q::agreeToggle, &Q::confirmButton, &Q::popupBox>()
      .handlers<&Q::ConfirmButtonOnClick, &Q::ClosePopup>();
}

}  // namespace velmora
