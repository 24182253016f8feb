/*
 * Shows what a zone asks and pays, then gets out of the way before the game goes on. Setup fills
 * the card and opens it; Continue starts a chain in which the closing animation leads to CallBack,
 * the card flies out, the node is hidden and onClose_ runs. The same popup is used again for later
 * zones, so Setup has to undo what that chain has left behind.
 */
#include "features/record/record_zone_popup.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "features/record/record_card.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<RecordZonePopup> type("RecordZonePopup");

void RecordZonePopup::Setup(const RecordZone& zone, Action onClose) {
  using Localization::GetText;
  onClose_ = std::move(onClose);
  title->setText(GetText("level") + " " + std::to_string(zone.zoneNumber));
  zoneReward->setText(std::to_string(zone.endZoneReward));
  answerTime->setText(std::to_string(zone.answerTime) + " " + GetText("Second"));
  recordNeededForZone->setText(std::to_string(zone.endZoneQuestion));
  // Continue has switched it off in the zone before.
  continueButton->setInteractable(true);
  // Brings back the card that FlyOut has moved away.
  RecordCard::Rest(*cardBackground);
  node().setActive(true);
  PopupAnimations::OpenPopup(*backgroundRect);
}

void RecordZonePopup::Continue() {
  continueButton->setInteractable(false);  // a second tap would ask the next question twice
  PopupAnimations::ClosePopup(*backgroundRect, {this, &RecordZonePopup::CallBack});
}

void RecordZonePopup::CallBack() {
  RecordCard::FlyOut(*cardBackground, {this, [](RecordZonePopup& popup) {
                                         // Hidden before onClose_ runs: if that calls Setup again
                                         // at once, hiding afterwards would take the new zone off
                                         // the screen.
                                         popup.node().setActive(false);
                                         popup.onClose_();
                                       }});
}

void RecordZonePopup::describe(Describe& t) {
  using P = RecordZonePopup;
  t.members<&P::backgroundRect, &P::cardBackground, &P::title, &P::zoneReward, &P::answerTime,
            &P::recordNeededForZone, &P::continueButton>()
      .handlers<&P::Continue>();
}

}  // namespace velmora
