/*
 * Colours the tournament button by the player's level and decides what a tap does: explain the
 * level, report the limit of turn games or open the tournament page. The colours and the tap are
 * judged separately, so a button in its enabled colours can still refuse. HandleShake takes the
 * same way as a tap.
 */
#include "features/new_game/tournament_button.h"

#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/new_game/game_limits.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

const Registered<StarLeagueButtonController> type("StarLeagueButtonController");

// The required level itself is enough: if it is 5, level 5 may enter and level 4 may not.
bool hasLevel() { return LocalPlayer::GetInstance().level >= ServerFlags::tournamentRequiredLevel; }

}  // namespace

void StarLeagueButtonController::started() {
  _buttonImage->node().need<Button>().click.add({this, &StarLeagueButtonController::OnClick});
}

void StarLeagueButtonController::CheckStartLeagueButtonState() {
  // Without the lock the button looks open to everybody, and a player below the level learns of it
  // on tapping.
  AppConstants::tournamentLockBelowLevel && !hasLevel() ? DisableButton() : EnableButton();
}

void StarLeagueButtonController::EnableButton() {
  _buttonImage->setColor(ThemeColors::GetGreen(1));
  _buttonText->setColor(ThemeColors::GetWhite(0));
  _starImage->setColor(ThemeColors::GetWhite(0));
}

void StarLeagueButtonController::DisableButton() {
  // Only colours change, so a tap still arrives and can be answered with the reason.
  _buttonImage->setColor(ThemeColors::GetGreen(5));
  _buttonText->setColor(ThemeColors::GetBlue(10));
  _starImage->setColor(ThemeColors::GetBlue(10));
}

void StarLeagueButtonController::OnClick() {
  // The level comes first, so a player who is below it isn't told of a limit on games instead.
  if (!hasLevel()) return explain();
  if (!LocalPlayer::GetInstance().HasRoomForTurnGame()) return GameLimits::ShowTurnLimit("Error");
  // If no popup comes up, there is nothing to set up.
  if (auto* entry = SceneNavigator::OpenClonedPopup(Pages::Original(Page::Tournament), pages))
    Pages::SetUp(Page::Tournament, *entry);
}

void StarLeagueButtonController::explain() {
  PopupContent why{.title = Localization::GetText("Error"), .buttons = {Localization::GetText("OK")}};
  if (AppConstants::tournamentLockBelowLevel) {
    // A duplicate goes into the popup because the template is needed again for the next tap.
    why.content = HierarchyUtils::Duplicate(*content);
    why.titleIcon = why.shine = true;
  } else {
    const std::string level = std::to_string(ServerFlags::tournamentRequiredLevel);
    why.message = Localization::GetText("Least_Required_Level", {{"$$Level", level}});
  }
  PopupView::Open(why);
}

void StarLeagueButtonController::describe(Describe& t) {
  using S = StarLeagueButtonController;
  t.members<&S::_buttonImage, &S::_starImage, &S::_buttonText, &S::pages, &S::content>();
}

}  // namespace velmora
