/*
 * Lists the categories of the local CategoryTable and leads from a choice to reviewing or
 * submitting questions. Setup fills the list and binds each cell's click to Choose, which stores
 * the choice, logs it and opens the page. The flag isCheckQuestion travels from Setup through the
 * click into Choose and decides the title, the extra first entry, the event's name and the page.
 * CategoryCellScript stands apart from this: it shows a record out of the server's Json.
 */
#include "features/factory/category_list.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "features/factory/factory_events.h"
#include "features/factory/question_review.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"

namespace velmora {
namespace {

const Registered<QuestionFactoryCategoryCellController> cellType("QuestionFactoryCategoryCellController");
const Registered<CategoryCellScript> recordCellType("CategoryCellScript");
const Registered<CategoryListController> listType("CategoryListController");

}  // namespace

void QuestionFactoryCategoryCellController::Setup(const CategoryModel& category, Action onClick) {
  AssetUpdateManager::Instance().LoadAndSetRawTexture(category.imgUrl, *categoryIconImage);
  Setup(category.title, std::move(onClick));
}

void QuestionFactoryCategoryCellController::Setup(const std::string& title, Action onClick) {
  categoryTitle->setText(title);
  categoryCell->click.add(std::move(onClick));
}

void QuestionFactoryCategoryCellController::describe(Describe& t) {
  using C = QuestionFactoryCategoryCellController;
  t.members<&C::categoryTitle, &C::categoryIconImage, &C::categoryCell>();
}

void CategoryCellScript::Setup(const Json& category) {
  _categoryName->setText(category["category_name"].toText(""));
  _bestScore->setText(category["best_record"].toText(""));
}

void CategoryCellScript::describe(Describe& t) {
  t.members<&CategoryCellScript::_categoryName, &CategoryCellScript::_bestScore>();
}

void CategoryListController::Setup(bool isCheckQuestion, const std::string& sourceState,
                                   Callback<Action> onReady) {
  sourceState_ = sourceState;
  title->setKey(isCheckQuestion ? "Check_Questions" : "Submit_Question");
  auto shown = CategoryTable().GetAllData(true);
  if (isCheckQuestion) {
    // Only the title of this entry is set. The test of category.id below relies on the default id
    // being 0, which also stands for any category when a question is fetched.
    CategoryModel any;
    any.title = Localization::GetText("All_Cats");
    shown.insert(shown.begin(), any);
  }
  HierarchyUtils::FillList<QuestionFactoryCategoryCellController>(
      *categories, *categoryBox, shown, [&](auto& cell, auto& category) {
        // id and title are captured by value because `category` refers into `shown`, which is gone
        // once Setup returns, long before a click.
        const Action choose{this,
                            [=, id = category.id, title = category.title](CategoryListController& list) {
                              list.Choose(isCheckQuestion, id, title);
                            }};
        // The entry with id 0 has no picture of its own and takes the overload that sets only the
        // title.
        category.id ? cell.Setup(category, choose) : cell.Setup(category.title, choose);
      });
  scroll->setPosition(1);
  onReady({});
}

void CategoryListController::CategoryHolder(const std::string& chosen) {
  const auto all = CategoryTable().GetAllData(true);
  const auto category = std::ranges::find(all, chosen, &CategoryModel::title);
  // A title found in the table is stored by its id. One that isn't there, such as that of the
  // entry for all categories, clears the selection. With an empty table nothing can be looked up,
  // so the earlier selection stays.
  if (category != all.end())
    Preferences::setInt("SelectedCategory", category->id);
  else if (!all.empty())
    Preferences::remove("SelectedCategory");
}

void CategoryListController::Choose(bool isCheckQuestion, int id, const std::string& chosen) {
  // Comes first, so that the stored selection is up to date when either page opens.
  CategoryHolder(chosen);
  LogFactoryEvent(isCheckQuestion ? "QF_SelectReviewCategory" : "QF_SelectSubmitCategory", sourceState_,
                  {{"CategoryID", id}});
  if (isCheckQuestion) return CheckQuestionController::Open(node().parent(), id, sourceState_);
  QuestionSubmitController::Open(questionSubmitController, sourceState_);
}

void CategoryListController::describe(Describe& t) {
  using C = CategoryListController;
  t.members<&C::categoryBox, &C::title, &C::scroll, &C::categories, &C::questionSubmitController>();
}

}  // namespace velmora
