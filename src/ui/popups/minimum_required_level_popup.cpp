/*
 * Fills the labels of a popup about tournaments once, when it starts, from localized texts and the
 * server's flags.
 */
#include "ui/popups/minimum_required_level_popup.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"

namespace velmora {

using Popup = MinimumRequiredLevelPopupController;
static const Registered<Popup> popupType("MinimumRequiredLevelPopupController");

void Popup::started() {
  using Localization::GetText;
  const std::string level = std::to_string(ServerFlags::tournamentRequiredLevel);
  // The player isn't counted among the opponents: a tournament of 10 gives 9.
  const std::string opponents = std::to_string(ServerFlags::tournamentSize - 1);
  _titleText->setKey("Star_League");
  _ninePersonText->setText(GetText("CompeteWithOpponents", {{"$$Count", opponents}}));
  _timeImportantText->setKey("Time_Is_Important");
  _manyAwardsText->setKey("Many_awards");
  // The level is put in the place of $$Level in the sentence, and then shown once more by itself.
  _leagueOpenOnLevelText->setText(GetText("League_Open_Level", {{"$$Level", level}}));
  _requiredLevelText->setText(level);
}

void Popup::describe(Describe& t) {
  using P = Popup;
  t.members<&P::_titleText, &P::_ninePersonText, &P::_timeImportantText, &P::_manyAwardsText,
            &P::_leagueOpenOnLevelText, &P::_requiredLevelText>();
}

}  // namespace velmora
