/*
 * Shows the active reasons of the catalogue as a list in which one can be chosen, and asks for a
 * confirmation before the caller hears of it. QuestionReport::Ask clones the popup and sets it up;
 * a tap on a cell comes back to the controller, which keeps the choice and switches the confirm
 * button. Confirming hands position and title to the function that Ask put in, which goes back
 * from the list and opens a yes-or-no popup. The caller's callback runs on Yes.
 */
#include "features/questions/report_reasons.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<ReasonPopupCell> cellType("ReasonPopupCell");
const Registered<ReasonPopupController> popupType("ReasonPopupController");

constexpr int kNone = -1;

}  // namespace

void ReasonPopupCell::Setup(int position, const std::string& title, const std::string& description,
                            Callback<Ref<ReasonPopupCell>> onClick) {
  position_ = position;
  onClick_ = std::move(onClick);
  titleTxt->setText(title);
  descriptionTxt->setText(description);
  descriptionTxt->node().setActive(!description.empty());
}

void ReasonPopupCell::describe(Describe& t) {
  using R = ReasonPopupCell;
  t.members<&R::titleTxt, &R::descriptionTxt, &R::image>().handlers<&R::OnClick>();
}

void ReasonPopupController::Setup(Chosen onReasonChosen, int categoryId) {
  onReasonChosen_ = std::move(onReasonChosen);
  categoryId_ = categoryId;
  node().setActive(true);
  selectedPosition_ = kNone;
  SetupCells();
}

void ReasonPopupController::SetupCells() {
  auto catalogue = AssetUpdateManager::Instance().GetReasonData();
  std::ranges::stable_sort(catalogue, {}, &ReasonComponentModel::position);
  const auto category = CategoryTable().GetDataById(categoryId_);
  std::erase_if(catalogue, [](const auto& reason) { return reason.status != "ACTIVE"; });
  HierarchyUtils::FillList<ReasonPopupCell>(
      *reasonBoxContent, *cellPrefab, catalogue, [&](auto& row, auto& reason) {
        // Without a known category the description stays empty, and the cell then hides its label;
        // otherwise the placeholder is replaced by the category's title.
        std::string description = category ? reason.text : "";
        if (category) replaceAll(description, "$$category", category->title);
        // The row carries the catalogue's position, not its index in the list, so leaving out
        // inactive reasons doesn't shift the numbers of the others.
        row.Setup(reason.position, reason.title, description, {this, &ReasonPopupController::ReasonCallback});
      });
}

void ReasonPopupController::ReasonCallback(Ref<ReasonPopupCell> cell) {
  // A second tap on the chosen cell takes the choice back. The position, not selectedCell_, says
  // here whether there is a choice, as the cell stays set afterwards.
  const bool again = cell->GetPosition() == selectedPosition_;
  if (selectedPosition_ != kNone) selectedCell_->SetColor(deselectedColor);
  cell->SetColor(again ? deselectedColor : selectedColor);
  confirmButton->setInteractable(!again);
  selectedPosition_ = again ? kNone : cell->GetPosition();
  selectedCell_ = cell;
}

void ReasonPopupController::ConfirmReason() {
  if (!selectedCell_) return;
  // The position goes out before ClosePopup resets it to kNone.
  onReasonChosen_(selectedPosition_, selectedCell_->GetTitle());
  ClosePopup();
}

void ReasonPopupController::ClosePopup() {
  confirmButton->setInteractable(false);
  if (selectedPosition_ != kNone) selectedCell_->SetColor(deselectedColor);
  selectedPosition_ = kNone;
}

void ReasonPopupController::enabled() {
  selectedPosition_ = kNone;
  start(ScrollToTop());
}

Routine ReasonPopupController::ScrollToTop() {
  // Waits a frame, so that the position is set after the rows have been filled in.
  co_await nextFrame();
  reasons->setPosition(1);
}

void ReasonPopupController::describe(Describe& t) {
  using R = ReasonPopupController;
  t.members<&R::confirmButton, &R::selectedColor, &R::deselectedColor, &R::cellPrefab, &R::reasonBoxContent,
            &R::reasons>()
      .handlers<&R::ConfirmReason>();
}

// ---- The whole way

namespace {

void confirm(int position, const std::string& title, Callback<int> onConfirmed) {
  SceneNavigator::Back();
  using Localization::GetText;
  // Two buttons but one action: "No" has none, so onConfirmed isn't called.
  PopupView::Open({.title = title,
                   .message = GetText("Are_You_Sure_You_Want_This_Reason", {{"$$reason", title}}),
                   .buttons = {GetText("Yes"), GetText("No")},
                   .actions = {[=] { onConfirmed(position); }}});
}

}  // namespace

void QuestionReport::Ask(int categoryId, Callback<int> onConfirmed) {
  auto& original = SceneFile::shared("report_reasons").need<ReasonPopupController>();
  auto* popup = SceneNavigator::OpenClonedPopup(original, nullptr);
  // If no popup was opened, the request ends here and onConfirmed isn't called.
  if (!popup) return;
  popup->Setup([=, onConfirmed = onConfirmed.pinned()](
                   int position, const std::string& title) { confirm(position, title, onConfirmed); },
               categoryId);
}

}  // namespace velmora
