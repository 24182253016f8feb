/*
 * Opens the shared edit form with the current clan's values, checks what was typed and sends it to
 * that clan. The current clan is looked up at opening and again at saving, because it can be gone
 * by then. A fault leaves the popup open with the text in it, while a successful edit tells the
 * opener and closes it.
 */
#include "features/clan/clan_edit_popup.h"

#include "engine/describe.h"
#include "engine/scene_file.h"
#include "model/games/current_game_holder.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using CurrentGameHolder::CurrentClan;

static const Registered<ClanEditProfilePopupController> type("ClanEditProfilePopupController");

void ClanEditProfilePopupController::ShowEditProfilePopup(Action onEdited) {
  if (!CurrentClan) return;
  auto* popup = SceneNavigator::OpenClonedPopup<ClanEditProfilePopupController>(
      SceneFile::shared("clan_edit"), nullptr);
  if (!popup) return;
  popup->onEdited_ = std::move(onEdited);
  popup->form->Show(*CurrentClan);
}

void ClanEditProfilePopupController::SaveEdit() {
  const ClanEditData change = form->ReadForm();
  // ReadForm has already replaced an empty level by the lowest one, so unlike at founding that is
  // no fault.
  if (const std::string faults = ClanFormValidator::Validate(change); !faults.empty())
    return tell("Error", faults);
  if (!CurrentClan) return OnClose();  // the player has left it meanwhile
  const Waiting wait(*this);
  CurrentClan->Edit(change, wait.then(&ClanEditProfilePopupController::OnEditSucceeded), wait.failed());
}

void ClanEditProfilePopupController::OnEditSucceeded() {
  onEdited_();
  OnClose();
}

void ClanEditProfilePopupController::OnClose() { SceneNavigator::BackFrom(*this); }

void ClanEditProfilePopupController::describe(Describe& t) {
  using C = ClanEditProfilePopupController;
  t.members<&C::form>().handlers<&C::SaveEdit, &C::OnClose>();
}

}  // namespace velmora
