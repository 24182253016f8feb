/*
 * Leads back from a page and opens a popup with its rules, copied from a template. Closing that
 * popup during a game can start tutorial "5", and enabling the button can start tutorial "17".
 * Both depend on what CurrentGameHolder holds at that moment.
 */
#include "ui/back_button.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "model/games/current_game_holder.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<BackButton> type("BackButton");

void BackButton::describe(Describe& t) {
  using B = BackButton;
  t.members<&B::infoTitleLocalisedKey>()
      .optional<&B::infoButton, &B::infoPopUpContent, &B::tutorialManager>()
      .handlers<&B::goBack, &B::showInfoPopUp>();
}

void BackButton::goBack() { SceneNavigator::Back(); }

void BackButton::showInfoButton() { infoButton->setActive(true); }

void BackButton::showInfoPopUp() {
  if (infoTitleLocalisedKey.empty()) infoTitleLocalisedKey = "Game_Rules";
  auto* popup = PopupView::Open({.title = Localization::GetText(infoTitleLocalisedKey),
                                 .content = HierarchyUtils::Duplicate(*infoPopUpContent)});
  // Open may yield no popup, and the tutorial manager is optional, so both are tested before the
  // callback is set.
  if (popup && tutorialManager && CurrentGameHolder::Game)
    popup->SetOnCloseCallback({this, &BackButton::OfferRulesTutorial});
}

void BackButton::OfferRulesTutorial() {
  const auto& game = CurrentGameHolder::Game;
  // The game is looked up again here because it may have changed while the popup was open.
  if (game && game->opponent.id != -1 && !TutorialManager::PassedTut("5"))
    tutorialManager->SelectTutorial({{"5", {}}});
}

// Not while there is something left to do in the game, nor over its result.
void BackButton::enabled() {
  const auto& game = CurrentGameHolder::Game;
  // Without a game this is false, so the tutorial is chosen then as well.
  const bool holds = game && (game->isMyTurn() || game->state == GameState::SYNCHRONIZE || game->hasEnded());
  if (tutorialManager && !holds) tutorialManager->SelectTutorial({{"17", {}}});
}

}  // namespace velmora
