#pragma once
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// A category in which records can be set, or could be.
struct CategoryListItem {
  static constexpr auto ACTIVE_CATEGORY = "ACTIVE";

  int category_id = 0;
  std::string category_name;
  int best_record = 0;  // of all players
  int my_best_record = 0;
  std::string status;

  explicit CategoryListItem(const Json& item);
  bool IsActive() const { return status == ACTIVE_CATEGORY; }
};

struct RecordCategoryDeserialization {
  std::vector<CategoryListItem> category_list;  // in the server's order

  RecordCategoryDeserialization() = default;
  explicit RecordCategoryDeserialization(const Json& reply);
  bool TakeRecord(int categoryId, int score);  // true when it is the player's best there
};

class RecordCategoryCell : public Component {
 public:
  Ref<Image> icon;
  Ref<Label> title, yourScore, bestScore;
  Ref<Button> recordBtn;

  void Setup(const CategoryListItem& item, Callback<int> onRecord, Callback<int> onRanking);
  void Record_OnClick() { onRecord_(categoryId_); }
  void Ranking_OnClick() { onRanking_(categoryId_); }
  static void describe(Describe& t);

 private:
  int categoryId_ = 0;
  Callback<int> onRecord_, onRanking_;
};

// The page from which record games in a single category are played.
class RecordCategory : public Component {
 public:
  Ref<Node> cell, cellParent;
  Ref<Node> title;    // over the list
  Ref<Node> noTopic;  // in its place

  // Without a list it says why: `failure`. Both actions get the category's id.
  void Setup(const RecordCategoryDeserialization* list, const Callback<int>& onRecord,
             const Callback<int>& onRanking, const std::string& failure = "");
  void ShowInfoPopup();
  static void describe(Describe& t);
};

// A page of its own that only asks for the categories, without showing them.
class CategoryRecordController : public Component {
 public:
  void started() override;
};

}  // namespace velmora
