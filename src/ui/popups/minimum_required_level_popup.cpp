#include "ui/popups/minimum_required_level_popup.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "core/text.h"
#include "engine/describe.h"

namespace velmora {

using Popup = MinimumRequiredLevelPopupController;
static const Registered<Popup> popupType("MinimumRequiredLevelPopupController");

namespace {
std::string filled(const char* key, std::string_view name, int value) {
  std::string text = Localization::GetText(key);
  replaceAll(text, name, std::to_string(value));
  return text;
}
}  // namespace

void Popup::started() {
  const int level = ServerFlags::tournamentRequiredLevel;
  _titleText->setKey("Star_League");
  _ninePersonText->setText(filled("CompeteWithOpponents", "$$Count", ServerFlags::tournamentSize - 1));
  _timeImportantText->setKey("Time_Is_Important");
  _manyAwardsText->setKey("Many_awards");
  _leagueOpenOnLevelText->setText(filled("League_Open_Level", "$$Level", level));
  _requiredLevelText->setText(std::to_string(level));
}

void Popup::describe(Describe& t) {
  t.field<&Popup::_titleText>("_titleText")
      .field<&Popup::_ninePersonText>("_ninePersonText")
      .field<&Popup::_timeImportantText>("_timeImportantText")
      .field<&Popup::_manyAwardsText>("_manyAwardsText")
      .field<&Popup::_leagueOpenOnLevelText>("_leagueOpenOnLevelText")
      .field<&Popup::_requiredLevelText>("_requiredLevelText");
}

}  // namespace velmora
