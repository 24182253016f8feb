/*
 * Offers the player a few categories for the coming round and has the server set the one picked.
 * Setup loads the table, SelectCategories fills offered_ and notes it in the round and the saved
 * game, and ShowCategories puts it on the slices; ChangeCategory runs the last two again without
 * the former offer. A tap goes through ChooseCategory and SetCategory, and once the reply has been
 * added to the game, categorySet saves the choice and calls onCategorySet_. offered_ and
 * categorySlices share their indices, which is how a tapped slice finds its category. Setup has to
 * come before any tap, since it sets game_ and both callbacks.
 */
#include "features/match/category_choice.h"

#include <algorithm>
#include <random>

#include "analytics/analytics_manager.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "core/cipher/payload_cipher.h"
#include "core/localization.h"
#include "core/prices.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "model/request.h"
#include "storage/category_table.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<CategorySlice> sliceType("CategorySlice");
const Registered<CategorySceneController> pageType("CategorySceneController");

constexpr float kTweenDuration = 0.5f;
// 0.5 * 3.5 / 5 gives 0.35 seconds, so the sound starts when 70 percent of the movement's time has
// passed.
constexpr float kLandingSound = kTweenDuration * 3.5f / 5;

size_t anyBelow(size_t count) {
  static std::minstd_rand random{std::random_device{}()};
  // Both bounds are inclusive, hence count - 1. A count of 0 would wrap around to the largest
  // size_t, so there must be at least one thing to pick from.
  return std::uniform_int_distribution<size_t>(0, count - 1)(random);
}

bool contains(const std::vector<CategoryModel>& categories, int id) {
  return std::ranges::find(categories, id, &CategoryModel::id) != categories.end();
}

// "Option1" to "Option3".
void addOptions(Form& form, const std::string& name, const std::vector<CategoryModel>& options) {
  for (size_t i = 0; i < options.size(); ++i) form.add(name + std::to_string(i + 1), options[i].id);
}

}  // namespace

void CategorySceneController::created() {
  changeCategorybtn->Setup({}, kOtherCategoriesPrice);
  // Read before any animation has moved a slice, one entry for each in the same order, because
  // ShowCategories starts every movement from here.
  for (const auto& slice : categorySlices) startPositions_.push_back(slice->node().position());
}

void CategorySceneController::Setup(Action onCategorySet, Action onExit) {
  onCategorySet_ = std::move(onCategorySet);
  onExit_ = std::move(onExit);
  game_ = CurrentGameHolder::Game;
  const auto* round = game_->CurrentRound();
  // Without a round there is nothing to remember, and the change counts as unused.
  categoryChangeUsed_ = round && round->categoryChangeUsed;
  changeCategorybtn->SetHintInteractable(!categoryChangeUsed_ &&
                                         LocalPlayer::GetInstance().coin->amount >= kOtherCategoriesPrice);
  title->setText(Localization::GetText("Choose_Your_Cat", {{"$$opponent", game_->opponent.username}}));
  // An empty offer tells SelectCategories that the page has just been opened. Left filled, it
  // would be taken for one that the player has paid to replace.
  offered_.clear();
  categories_ = CategoryTable().GetAllData(true);
  SelectCategories();
  ShowCategories();
}

// ---- What is on offer

void CategorySceneController::SelectCategories() {
  auto* round = game_->CurrentRound();
  // Takes the old offer out and leaves offered_ empty in one step. If there was one, this is a
  // change, and its categories leave the pool before anything is drawn; if not, the round's stored
  // ids come first and new ones fill the slices that are left.
  const auto replaced = std::exchange(offered_, {});
  std::erase_if(categories_, [&](const auto& c) { return contains(replaced, c.id); });
  if (replaced.empty() && round) SelectPreviousCategories(round->offeredCategoryIds);
  SelectNewCategories();
  if (round) {
    round->categoryChangeUsed = categoryChangeUsed_;
    round->offeredCategoryIds.clear();
    for (const auto& category : offered_) round->offeredCategoryIds.push_back(category.id);
  }
  game_->AsyncSaveToGameDB(BuildCategoryState());
}

// Whoever leaves without a choice finds the same three again.
void CategorySceneController::SelectPreviousCategories(const std::vector<int>& ids) {
  // offer() erases from categories_ and so spoils the iterator, which is why each id is looked up
  // afresh. An id that the table no longer has is passed over, and SelectNewCategories fills the
  // gap.
  for (int id : ids)
    if (auto at = std::ranges::find(categories_, id, &CategoryModel::id); at != categories_.end()) offer(at);
}

void CategorySceneController::SelectNewCategories() {
  for (const auto& round : game_->rounds)
    if (round->category)
      std::erase_if(categories_, [&](const auto& c) { return c.id == round->category->id(); });
  while (offered_.size() < categorySlices.size()) {
    if (categories_.empty()) {  // nothing new is left
      // The refill leaves out only what is on offer now, so categories of earlier rounds or of a
      // replaced offer can return. With five in the table and four already played, the one left is
      // offered first and the other two slices draw from those four. A table with fewer categories
      // than slices ends the loop with a shorter offer.
      categories_ = CategoryTable().GetAllData(true);
      std::erase_if(categories_, [&](const auto& c) { return contains(offered_, c.id); });
      if (categories_.empty()) break;
    }
    offer(categories_.begin() + static_cast<std::ptrdiff_t>(anyBelow(categories_.size())));
  }
}

void CategorySceneController::offer(std::vector<CategoryModel>::iterator category) {
  // Copied before the erase, after which the iterator no longer points at this category.
  offered_.push_back(*category);
  categories_.erase(category);
}

Json CategorySceneController::BuildCategoryState(const CategoryModel* chosen) const {
  auto entry = [](const CategoryModel& c) { return Json::object({{"title", c.title}, {"id", c.id}}); };
  auto state = Json::object({{"category_hint", categoryChangeUsed_},
                             {"is_category_set", chosen != nullptr},
                             {"round_number", static_cast<int>(game_->currentRoundIndex)}});
  // "category" holds a single object once the choice is made, and an array of all on offer until
  // then.
  if (chosen) return state.set("category", entry(*chosen)).set("current_question_num", 0);
  Json all = Json::array();
  for (const auto& category : offered_) all.add(entry(category));
  return state.set("category", all);
}

void CategorySceneController::ShowCategories() {
  later(kLandingSound,
        [] { SoundManager::Instance().PlayAudioOnce(SoundManager::Category_ANIMATION_SOUND); });
  const auto& palette = ThemeColors::CategoryPalettes[anyBelow(ThemeColors::CategoryPalettes.size())];
  for (size_t i = 0; i < categorySlices.size(); ++i) {
    CategorySlice& slice = *categorySlices[i];
    // Slices beyond a short offer are hidden, and their index must not reach offered_ below.
    slice.node().setActive(i < offered_.size());
    if (i >= offered_.size()) continue;
    const Color ground = palette[i % palette.size()].withAlpha(1);
    slice.image->setColor(ground);
    slice.title->setColor(ThemeColors::TextOn(ground));
    slice.title->setText(offered_[i].title);
    slice.picture->setPicture(CategoryModel::defaultImage);
    AssetUpdateManager::Instance().LoadAndSetTexture(offered_[i].imgUrl, slice.picture.get());
    // An earlier showing has left the slices at the circle, so without this a changed offer would
    // have no way to travel.
    slice.node().setPosition(startPositions_[i]);
    slice.content->setAlpha(0);
    Tween::move(slice.node(), categoryCircle->position(), kTweenDuration).ease(Ease::InCirc);
    Tween::fade(*slice.content, 1, kTweenDuration);
  }
  setInteractable(true);
}

void CategorySceneController::setInteractable(bool interactable) {
  for (auto& slice : categorySlices) slice->button->setInteractable(interactable);
}

void CategorySceneController::ChangeCategory() {
  // Set before SelectCategories, which writes it into the round and the saved state. No coins are
  // taken here: the flag goes along with the choice, and the reply to that brings the new balance.
  categoryChangeUsed_ = true;
  changeCategorybtn->SetHintInteractable(false);
  const auto before = offered_;
  SelectCategories();
  Form event{
      {"GameID", game_->id}, {"Round", game_->currentRoundIndex + 1}, {"Price", kOtherCategoriesPrice}};
  addOptions(event, "Option", before);
  addOptions(event, "NewOption", offered_);
  AnalyticsManager::LogParamedEvent("Category Switch", event);
  ShowCategories();
}

// ---- The choice

void CategorySceneController::ChooseCategory(int slice) {
  const auto index = static_cast<size_t>(slice);
  // A negative number becomes a huge size_t in the cast, so this one check turns it away too.
  if (index >= offered_.size()) return;
  setInteractable(false);
  Node& chosen = categorySlices[index]->node();
  const float y = categoryCircle->position().y;
  // The height comes from the circle and not from the slice, which may still be on its way there
  // when it is tapped.
  Tween::inOrder({Tween::moveY(chosen, y + 40, 0.09f), Tween::moveY(chosen, y, 0.09f)});
  SetCategory(offered_[index]);
}

void CategorySceneController::SetCategory(const CategoryModel& category) {
  const Waiting wait(*this);
  const std::string hint =
      PayloadCipher::GetInstance().XorTransform(categoryChangeUsed_ ? "1" : "0", std::to_string(game_->id));
  const Form form{{"game_id", game_->id}, {"category_id", category.id}, {"hint_used", hint}};
  request(ServerPaths::gameSetcategory, form, RequestNames::setCategory,
          wait.then([category](CategorySceneController& page) { page.categorySet(category); }),
          wait.then(&CategorySceneController::refused), [game = game_](const Json& reply) {
            const Json& data = reply["data"];
            // Thrown before anything is written, so such a reply leaves the game's rounds and the
            // coins as they were.
            if (data["round"]["questions"].empty()) throw JsonError("a round without questions");
            game->AddRoundData(data["round"]);
            // The server counts rounds from 1 and the game from 0: number 3 becomes index 2. If
            // the number is missing, the fallback adds the 1 that is then taken off, and the index
            // stays.
            game->serverRoundIndex = data["round"]["number"].toInt(game->serverRoundIndex + 1) - 1;
            auto& coins = *LocalPlayer::GetInstance().coin;
            coins.SetAmount(data["new_coin"].toInt(coins.amount));
          });
}

void CategorySceneController::categorySet(const CategoryModel& category) {
  game_->AsyncSaveToGameDB(BuildCategoryState(&category));
  Form event{{"GameID", game_->id}, {"Round", game_->currentRoundIndex + 1}};
  addOptions(event, "Option", offered_);
  AnalyticsManager::LogParamedEvent("SetGameCategory", event.add("selected Category", category.id));
  onCategorySet_();
}

// The player may have gone on with the game on another phone, and then there is nothing to choose here any
// more.
void CategorySceneController::refused(const Json& reply) {
  setInteractable(true);
  // Any other failure says nothing about the game, so the message is enough and the player can
  // choose again.
  if (!Network::isRefusal(reply)) return LinkPopup::Setup(reply);
  const Waiting wait(*this);
  const auto tell = [reply](CategorySceneController& page) {
    if (!page.live()) return;
    // A reference to the holder itself, so assigning to it changes which game is on screen. If
    // state and number of rounds are the same, nothing has happened elsewhere and the page's own
    // object is put back; otherwise the fetched game stays and the page is left. A failed fetch
    // takes the same path.
    auto& fetched = CurrentGameHolder::Game;
    if (fetched->state == page.game_->state && fetched->rounds.size() == page.game_->rounds.size())
      fetched = page.game_;
    else
      page.Exit();
    LinkPopup::Setup(reply);
  };
  game_->GameFetch(wait.then(tell), wait.then(tell));
}

void CategorySlice::describe(Describe& t) {
  using C = CategorySlice;
  t.members<&C::image, &C::picture, &C::title, &C::button, &C::content>();
}

void CategorySceneController::describe(Describe& t) {
  using C = CategorySceneController;
  t.members<&C::categorySlices, &C::categoryCircle, &C::title, &C::changeCategorybtn>()
      .handlers<&C::ChangeCategory, &C::ChooseCategory, &C::Exit>();
}

}  // namespace velmora
