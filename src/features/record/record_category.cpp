/*
 * Reads the categories of record mode from a reply and lists them, with the player's best and the
 * best of all in each row. RecordCategory::Setup picks the rows worth showing and hands both
 * callbacks on to the cells, which call them with their category's id. TakeRecord keeps the list
 * in step with a game just finished, without asking the server. CategoryRecordController stands
 * apart and uses none of this.
 */
#include "features/record/record_category.h"

#include <algorithm>
#include <iterator>

#include "config/app_constants.h"
#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/record/record_info_popup.h"
#include "model/request.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<RecordCategoryCell> cellType("RecordCategoryCell");
const Registered<RecordCategory> pageType("RecordCategory");
const Registered<CategoryRecordController> controllerType("CategoryRecordController");

// One that is closed stays in sight for those who have a record there.
bool isShown(const CategoryListItem& item) { return item.IsActive() || item.my_best_record >= 1; }

}  // namespace

// Missing fields become 0 or empty text, so an item without a status counts as closed.
CategoryListItem::CategoryListItem(const Json& item)
    : category_id(item["category_id"].toInt(0)),
      category_name(item["category_name"].toText("")),
      best_record(item["best_record"].toInt(0)),
      my_best_record(item["my_best_record"].toInt(0)),
      status(item["status"].toText("")) {}

RecordCategoryDeserialization::RecordCategoryDeserialization(const Json& reply) {
  for (const auto& item : reply["data"]["category_list"].items()) category_list.emplace_back(item);
}

// Changes the list as well as answering, so a second call with the same score returns false. With
// a best of 12, a score of 15 returns true and is stored, while 12 is only a tie and returns
// false. So does a category that isn't in the list.
bool RecordCategoryDeserialization::TakeRecord(int categoryId, int score) {
  const auto item = std::ranges::find(category_list, categoryId, &CategoryListItem::category_id);
  if (item == category_list.end() || score <= item->my_best_record) return false;
  item->my_best_record = score;
  return true;
}

// ---- A row

void RecordCategoryCell::Setup(const CategoryListItem& item, Callback<int> onRecord,
                               Callback<int> onRanking) {
  // The handlers get no argument when clicked, so the row has to remember which category it stands
  // for.
  categoryId_ = item.category_id;
  onRecord_ = std::move(onRecord);
  onRanking_ = std::move(onRanking);
  title->setText(item.category_name);
  yourScore->setText(std::to_string(item.my_best_record));
  bestScore->setText(std::to_string(item.best_record));
  // In a closed category no game can be started, but its ranking can still be opened.
  recordBtn->setInteractable(item.IsActive());
  // Without an entry in the table the icon is left as it was.
  if (const auto category = CategoryTable().GetDataById(item.category_id))
    AssetUpdateManager::Instance().LoadAndSetTexture(category->imgUrl, icon.get());
}

void RecordCategoryCell::describe(Describe& t) {
  using C = RecordCategoryCell;
  t.members<&C::icon, &C::title, &C::yourScore, &C::bestScore, &C::recordBtn>()
      .handlers<&C::Record_OnClick, &C::Ranking_OnClick>();
}

// ---- The page

void RecordCategory::Setup(const RecordCategoryDeserialization* list, const Callback<int>& onRecord,
                           const Callback<int>& onRanking, const std::string& failure) {
  std::vector<CategoryListItem> shown;
  // A closed category with a best of 0 is dropped, one with 1 is kept. A null list leaves `shown`
  // empty, just as a list without suitable rows does.
  if (list) std::ranges::copy_if(list->category_list, std::back_inserter(shown), isShown);
  title->setActive(!shown.empty());
  noTopic->setActive(shown.empty());
  // Tells the two empty cases apart: a list that came but has nothing to show, and no list at all.
  noTopic->inChildren<Label>()->setText(list ? Localization::GetText("No_Topic") : failure);
  // Each row takes its own copies of the callbacks, so they may outlive this call.
  HierarchyUtils::FillList<RecordCategoryCell>(
      *cellParent, *cell, shown, [&](auto& row, auto& item) { row.Setup(item, onRecord, onRanking); });
}

void RecordCategory::ShowInfoPopup() {
  using Localization::GetText;
  RecordInfoPopup::Open({GetText("Start_Category_Record"),
                         {{"Images/recordCatHowMissile",
                           {GetText("recordCatHowMissle_one"), GetText("recordCatHowMissle_two"),
                            GetText("recordCatHowMissle_three"), GetText("recordCatHowMissle_four"),
                            GetText("recordCatHowMissle_five")}},
                          aboutHearts()}});
}

void RecordCategory::describe(Describe& t) {
  using R = RecordCategory;
  t.members<&R::cell, &R::cellParent, &R::title, &R::noTopic>().handlers<&R::ShowInfoPopup>();
}

void CategoryRecordController::started() {
  const Waiting wait;
  // Neither outcome is given a handler, so nothing here reads the reply.
  request(AppConstants::baseUrl + ServerPaths::recordCategories, {}, "RecordCategory", wait.then(),
          wait.then());
}

}  // namespace velmora
