#pragma once
#include <vector>

#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/image.h"
#include "engine/label.h"
#include "model/clan/clan_model.h"
#include "storage/category_model.h"

namespace velmora {

// The running adverts of the player's clan, and the way to new ones. Its leaders come here.
class ClanAdsManagePageController : public Component {
 public:
  Ref<Node> clanAdLayout, clanAdPrefab;  // the cards and their template
  Ref<Node> noAds;

  void Setup(std::vector<ClanAdvertModel> adverts);
  void ShowCreateAdPopup();

  static void describe(Describe& t);

 private:
  void UpdateList();
  void CreateAd(const CategoryModel& category);
  void OnAdCreated(const ClanAdvertModel& advert);

  std::vector<ClanAdvertModel> ads_;
};

// A new advert: in which category?
class ClanCreateAdsPopup : public Component {
 public:
  using Chosen = Callback<const CategoryModel&>;

  Ref<Button> createButton;  // once a category is chosen
  Ref<Node> buttonText;      // asks for one until then
  Ref<Label> selectedCategoryText;
  Ref<Image> selectedCategoryImage;

  static void Open(Chosen onChosen);
  void ShowCategories();
  void CreateAd();
  void OnClose();

  static void describe(Describe& t);

 private:
  void SelectCategory(const CategoryModel& category);

  CategoryModel selectedCategory_;
  Chosen onChosen_;
};

// A category among others.
class AdCategoryCell : public Component {
 public:
  Ref<Image> background, categoryImage;
  Ref<Label> categoryName;

  void Setup(const CategoryModel& category, Action onClick);
  void Select(bool selected);
  void OnClick() { onClick_(); }
  static void describe(Describe& t);

 private:
  Action onClick_;
};

// All categories, of which one can be chosen.
class ClanAdsCategoriesPopup : public Component {
 public:
  Ref<Node> cell, cellParent;  // the template and the list
  Ref<Button> confirmButton;

  static void Open(ClanCreateAdsPopup::Chosen onChosen);
  void Confirm();
  void OnClose();

  static void describe(Describe& t);

 private:
  void SetupCategories();
  void OnCellClick(size_t index);

  std::vector<CategoryModel> categories_;
  std::vector<Ref<AdCategoryCell>> cells_;
  std::optional<size_t> chosen_;
  ClanCreateAdsPopup::Chosen onChosen_;
};

}  // namespace velmora
