/*
 * Lets the player pick one category from a column of buttons and reports its id through onChosen.
 * started() makes a button for each category, a click moves the selection, and ChangeCategory
 * reports it and closes the popup. selectedCategoryId_ ties these together, with kNone for no
 * selection.
 */
#include "features/factory/category_picker.h"

#include <algorithm>

#include "engine/describe.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"
#include "ui/popup_view.h"

namespace velmora {
namespace {

const Registered<CategroyListPopupController> type("CategroyListPopupController");

constexpr int kNone = -1;
constexpr float kTallestList = 1180;

}  // namespace

void CategroyListPopupController::started() {
  for (const auto& category : CategoryTable().GetAllData(true)) {
    Node& button = HierarchyUtils::Duplicate(*categroyButton, *buttons);
    button.inChildren<Label>()->setText(category.title);
    button.need<Button>().click.add({this, [id = category.id](CategroyListPopupController& picker) {
                                       picker.CategroyButtonOnClicked(id);
                                     }});
    categoryButtons_[category.id] = button;
  }
  // The list is as tall as its buttons need, up to the limit: 600 stays 600, 1500 becomes 1180.
  list->setHeight(std::min(Layout::preferredHeight(*buttons), kTallestList));
}

// SetColor paints whatever is selected at that moment, so it runs before and after the change.
// With 3 selected, a click on 5 resets 3 and marks 5; another click on 5 selects nothing and
// disables the accept button.
void CategroyListPopupController::CategroyButtonOnClicked(int categoryId) {
  SetColor(deselectedColor);
  selectedCategoryId_ = categoryId == selectedCategoryId_ ? kNone : categoryId;
  SetColor(selectedColor);
  acceptButton->setInteractable(selectedCategoryId_ != kNone);
}

void CategroyListPopupController::SetColor(Color color) {
  if (selectedCategoryId_ != kNone) categoryButtons_.at(selectedCategoryId_)->need<Image>().setColor(color);
}

void CategroyListPopupController::ChangeCategory() {
  onChosen(selectedCategoryId_);
  node().inParents<PopupView>()->ClosePopup();
}

void CategroyListPopupController::describe(Describe& t) {
  using C = CategroyListPopupController;
  t.members<&C::categroyButton, &C::list, &C::buttons, &C::selectedColor, &C::deselectedColor,
            &C::acceptButton>()
      .handlers<&C::ChangeCategory>();
}

}  // namespace velmora
