#include "features/factory/category_picker.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/preferences.h"
#include "features/factory/factory_events.h"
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
  list->setHeight(std::min(Layout::preferredHeight(*buttons), kTallestList));
}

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
  const auto before = Preferences::getInt("SelectedCategory");
  Preferences::setInt("SelectedCategory", selectedCategoryId_);
  LogFactoryEvent("QF_ChangeCategoryInSubmitQuestionClick", sourceState,
                  {{"OldCategoryID", before}, {"NewCategoryID", selectedCategoryId_}});
  ShowCategory(selectedCategoryId_, *categoryTitle);
  node().inParents<PopupView>()->ClosePopup();
}

void CategroyListPopupController::ShowCategory(int id, Label& label) {
  const auto category = CategoryTable().GetDataById(id);
  if (!category) return;
  Preferences::setInt("SelectedCategory", id);
  label.setText(Localization::GetText("Category_Title") + ": " + category->title);
}

void CategroyListPopupController::describe(Describe& t) {
  using C = CategroyListPopupController;
  t.members<&C::categroyButton, &C::list, &C::buttons, &C::selectedColor, &C::deselectedColor,
            &C::acceptButton>()
      .handlers<&C::ChangeCategory>();
}

}  // namespace velmora
