#pragma once
#include <string>

#include "engine/controls/scroll_view.h"
#include "engine/image.h"
#include "features/factory/question_submit.h"
#include "storage/category_model.h"

namespace velmora {

// A category in the list.
class QuestionFactoryCategoryCellController : public Component {
 public:
  Ref<Label> categoryTitle;
  Ref<Image> categoryIconImage;
  Ref<Button> categoryCell;

  void Setup(const CategoryModel& category, Action onClick);
  void Setup(const std::string& title, Action onClick);  // keeps the template's picture

  static void describe(Describe& t);
};

// A category with the best record in it, as the server tells them.
class CategoryCellScript : public Component {
 public:
  Ref<Label> _categoryName, _bestScore;

  void Setup(const Json& category);
  static void describe(Describe& t);
};

// Where writing and reviewing questions begin: with the choice of a category.
class CategoryListController : public Component {
 public:
  Ref<Node> categoryBox;  // template of a cell
  Ref<Label> title;
  Ref<ScrollView> scroll;
  Ref<Node> categories;
  Ref<QuestionSubmitController> questionSubmitController;

  // `onReady` hears that the list is there, with nothing left to do.
  void Setup(bool isCheckQuestion, const std::string& sourceState, Callback<Action> onReady = {});
  void CategoryHolder(const std::string& chosen);  // keeps the category of that title as the selected one

  static void describe(Describe& t);

 private:
  void Choose(bool isCheckQuestion, int id, const std::string& chosen);

  std::string sourceState_;
};

}  // namespace velmora
