#pragma once
#include <memory>
#include <vector>

#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "features/questions/choices.h"
#include "storage/category_model.h"

namespace velmora {

class PvpGame;

// One of the categories on offer.
class CategorySlice : public Component {
 public:
  Ref<Image> image, picture;
  Ref<Label> title;
  Ref<Button> button;
  Ref<FadeGroup> content;

  static void describe(Describe& t);
};

// Where a player who opens a round picks its category: three that this game has not had yet, and for coins
// three others. It works on the game on screen. The template "category_choice" holds it.
//
//   if (auto* page = SceneNavigator::OpenFrozenState(pvpCategoryPage))
//     page->Setup({this, &PVPController::OpenRoundPage}, {this, &PVPController::...});
class CategorySceneController : public Component {
 public:
  std::vector<Ref<CategorySlice>> categorySlices;
  Ref<Node> categoryCircle;  // where they land
  Ref<Label> title;
  Ref<GameplayHint> changeCategorybtn;

  // `onCategorySet`: the server has taken the choice and the round has its questions. `onExit`: the player
  // wants back to the game, undecided. The page leaves neither way by itself, and the back key can't leave
  // it: use SceneNavigator::BackTo.
  void Setup(Action onCategorySet, Action onExit);
  void ChangeCategory();
  void ChooseCategory(int slice);
  void Exit() { onExit_(); }

  void created() override;
  static void describe(Describe& t);

 private:
  void SelectCategories();
  void SelectPreviousCategories(const std::vector<int>& ids);
  void SelectNewCategories();
  void offer(std::vector<CategoryModel>::iterator category);
  Json BuildCategoryState(const CategoryModel* chosen = nullptr) const;
  void ShowCategories();
  void setInteractable(bool interactable);
  void SetCategory(const CategoryModel& category);
  void categorySet(const CategoryModel& category);
  void refused(const Json& reply);

  std::shared_ptr<PvpGame> game_;
  std::vector<CategoryModel> categories_;  // that can still be offered
  std::vector<CategoryModel> offered_;     // in the order of the slices
  std::vector<Vec2> startPositions_;
  bool categoryChangeUsed_ = false;
  Action onCategorySet_, onExit_;
};

}  // namespace velmora
