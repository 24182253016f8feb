/*
 * Leads from a clan's list of adverts to a new one, through two popups that each hand their result
 * back by a callback. The page opens the advert popup, which opens the category picker; the
 * confirmed category returns to the advert popup, and from there to the page. Only the page talks
 * to the server, and it adds the created advert to its own list and redraws it. Each popup calls
 * back before it closes.
 */
#include "features/clan/clan_ads_page.h"

#include "content/asset_update_manager.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/clan/clan_cell.h"
#include "model/games/current_game_holder.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"
#include "ui/waiting.h"

namespace velmora {

using CurrentGameHolder::CurrentClan;

namespace {

const Registered<ClanAdsManagePageController> pageType("ClanAdsManagePageController");
const Registered<ClanCreateAdsPopup> popupType("ClanCreateAdsPopup");
const Registered<ClanAdsCategoriesPopup> pickerType("ClanAdsCategoriesPopup");
const Registered<AdCategoryCell> cellType("AdCategoryCell");

void showPicture(const CategoryModel& category, const Ref<Image>& image) {
  AssetUpdateManager::Instance().LoadAndSetTexture(category.imgUrl, image.get());
}

}  // namespace

// ---- The page

void ClanAdsManagePageController::Setup(std::vector<ClanAdvertModel> adverts) {
  ads_ = std::move(adverts);
  UpdateList();
}

void ClanAdsManagePageController::UpdateList() {
  noAds->setActive(ads_.empty());
  HierarchyUtils::FillList<ClanAdCardController>(*clanAdLayout, *clanAdPrefab, ads_,
                                                 [](auto& card, auto& advert) { card.SetupAdCard(advert); });
}

void ClanAdsManagePageController::ShowCreateAdPopup() {
  ClanCreateAdsPopup::Open({this, &ClanAdsManagePageController::CreateAd});
}

void ClanAdsManagePageController::CreateAd(const CategoryModel& category) {
  if (!CurrentClan) return;  // the player has left it meanwhile
  const Waiting wait(*this);
  // The list changes only in OnAdCreated, when the server has answered with the advert; a failure
  // leaves ads_ as it was.
  CurrentClan->CreateAd(category.id, wait.then(&ClanAdsManagePageController::OnAdCreated), wait.failed());
}

void ClanAdsManagePageController::OnAdCreated(const ClanAdvertModel& advert) {
  // The advert from the reply is appended, so the whole list need not be fetched again.
  ads_.push_back(advert);
  UpdateList();
}

void ClanAdsManagePageController::describe(Describe& t) {
  using C = ClanAdsManagePageController;
  t.members<&C::clanAdLayout, &C::clanAdPrefab, &C::noAds>().handlers<&C::ShowCreateAdPopup>();
}

// ---- A new advert

void ClanCreateAdsPopup::Open(Chosen onChosen) {
  auto* popup =
      SceneNavigator::OpenClonedPopup<ClanCreateAdsPopup>(SceneFile::shared("clan_new_advert"), nullptr);
  // No popup may have been opened; the callback is then dropped and nothing is created.
  if (popup) popup->onChosen_ = std::move(onChosen);
}

void ClanCreateAdsPopup::ShowCategories() {
  ClanAdsCategoriesPopup::Open({this, &ClanCreateAdsPopup::SelectCategory});
}

void ClanCreateAdsPopup::SelectCategory(const CategoryModel& category) {
  // A copy, because the reference points into the picker's categories_, and the picker closes
  // right after this call.
  selectedCategory_ = category;
  showPicture(category, selectedCategoryImage);
  selectedCategoryText->setText(category.title);
  buttonText->setActive(false);
  selectedCategoryText->node().setActive(true);
  selectedCategoryImage->node().setActive(true);
  // CreateAd passes selectedCategory_ on without a check, so the button has to stay off until a
  // category has been stored here.
  createButton->setInteractable(true);
}

void ClanCreateAdsPopup::CreateAd() {
  onChosen_(selectedCategory_);
  OnClose();
}

void ClanCreateAdsPopup::OnClose() { SceneNavigator::BackFrom(*this); }

void ClanCreateAdsPopup::describe(Describe& t) {
  using C = ClanCreateAdsPopup;
  t.members<&C::createButton, &C::buttonText, &C::selectedCategoryText, &C::selectedCategoryImage>()
      .handlers<&C::ShowCategories, &C::CreateAd, &C::OnClose>();
}

// ---- Its category

void ClanAdsCategoriesPopup::Open(ClanCreateAdsPopup::Chosen onChosen) {
  auto* popup = SceneNavigator::OpenClonedPopup<ClanAdsCategoriesPopup>(
      SceneFile::shared("clan_advert_categories"), nullptr);
  if (!popup) return;
  popup->onChosen_ = std::move(onChosen);
  // After the null check, and on a fresh copy of the popup, which SetupCategories counts on.
  popup->SetupCategories();
}

// Cells and categories share their indices: the cell at 3 shows categories_[3]. cells_ is not
// cleared here, so this may run only once for a popup; with 5 categories, a second run would
// number its cells from 5.
void ClanAdsCategoriesPopup::SetupCategories() {
  categories_ = CategoryTable().GetAllData(true);
  HierarchyUtils::FillList<AdCategoryCell>(
      *cellParent, *cell, categories_, [this](auto& shown, auto& category) {
        shown.Setup(category,
                    {this, [at = cells_.size()](ClanAdsCategoriesPopup& popup) { popup.OnCellClick(at); }});
        cells_.emplace_back(shown);
      });
}

void ClanAdsCategoriesPopup::OnCellClick(size_t index) {
  if (chosen_) cells_[*chosen_]->Select(false);
  // A second tap on the chosen cell takes the choice back. With 2 chosen, a tap on 4 moves the
  // choice there, while a tap on 2 leaves none and turns the confirm button off.
  chosen_ = chosen_ == index ? std::nullopt : std::optional(index);
  if (chosen_) cells_[index]->Select(true);
  confirmButton->setInteractable(chosen_.has_value());
}

void ClanAdsCategoriesPopup::Confirm() {
  // There must be a choice here, which OnCellClick ensures by enabling the button only while
  // chosen_ has a value. The callback gets a reference into categories_, so it runs before the
  // popup closes.
  onChosen_(categories_.at(*chosen_));
  OnClose();
}

void ClanAdsCategoriesPopup::OnClose() { SceneNavigator::BackFrom(*this); }

void ClanAdsCategoriesPopup::describe(Describe& t) {
  using C = ClanAdsCategoriesPopup;
  t.members<&C::cell, &C::cellParent, &C::confirmButton>().handlers<&C::Confirm, &C::OnClose>();
}

void AdCategoryCell::Setup(const CategoryModel& category, Action onClick) {
  onClick_ = std::move(onClick);
  categoryName->setText(category.title);
  showPicture(category, categoryImage);
}

void AdCategoryCell::Select(bool selected) {
  // The colour alone marks the choice; which cell is chosen is known only to the popup.
  background->setColor(selected ? ThemeColors::GetGreen(1) : ThemeColors::GetBlue(6));
}

void AdCategoryCell::describe(Describe& t) {
  using A = AdCategoryCell;
  t.members<&A::background, &A::categoryImage, &A::categoryName>().handlers<&A::OnClick>();
}

}  // namespace velmora
