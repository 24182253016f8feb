/*
 * Lets the player try on parts of one kind and hands the chosen one to the caller; no coins are
 * spent here. ChangeContent sorts the parts into `avatarEntities` and refills the list, whose rows
 * look up their parts there by index. A tap goes from the cell to ChooseItem, which changes the
 * avatar on show and keeps the part in `choice_`. ConfirmBuy passes that on to the callback,
 * CancelBuy drops it.
 */
#include "features/profile/select_avatar.h"

#include <algorithm>
#include <tuple>

#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/profile/avatar_parts.h"
#include "model/local_player.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

const Registered<AvatarItemCellScript> cellType("AvatarItemCellScript");
const Registered<AvatarItemRow> rowType("AvatarItemRow");
const Registered<SelectAvatarPopup> popupType("SelectAvatarPopup");

const LocalPlayer& player() { return LocalPlayer::GetInstance(); }

}  // namespace

// ---- A part

void AvatarItemCellScript::Show(SelectAvatarPopup& popup, std::shared_ptr<AvatarComponentModel> entry) {
  // A cell gets other parts as its row is reused, so each state is set both ways here, not just
  // switched on.
  selectionPopup_ = popup;
  entry_ = std::move(entry);
  price->setText(std::to_string(entry_->price));
  priceComponent->setActive(!entry_->isPurchased && entry_->price != 0);
  currentItem->setActive(IsWorn({popup.GetTitle(), entry_}, *player().avatar));
  ApplyDiscountLook();
  // Seen only if the call returns true, so that a reused cell doesn't show its former part.
  avatar->node().setActive(AssetUpdateManager::Instance().LoadAndSetRawTexture(entry_->url, *avatar));
  minLevel->setText(std::to_string(entry_->level));
  minLevelBkg->setActive(entry_->level > player().level);
}

void AvatarItemCellScript::ApplyDiscountLook() {
  const bool discounted = entry_->percentage > 0;
  cellBackground->setColor(discounted ? ThemeColors::GetGold(1) : Color());
  avatarCircleBackground->setColor(discounted ? ThemeColors::ByName("cream").value()
                                              : ThemeColors::ByName("field").value());
  price->setColor(discounted ? ThemeColors::GetGray(1) : ThemeColors::GetBlue(9));
  priceDiscountLineRect->setActive(discounted);
  discountedPrice->node().setActive(discounted);
  discountedPrice->setText(std::to_string(DiscountedPrice(*entry_)));
}

void AvatarItemCellScript::HandleClick() { selectionPopup_->ChooseItem(entry_, currentItem->active()); }

void AvatarItemCellScript::describe(Describe& t) {
  using Cell = AvatarItemCellScript;
  t.members<&Cell::priceComponent, &Cell::price, &Cell::discountedPrice, &Cell::priceDiscountLineRect,
            &Cell::avatar, &Cell::minLevelBkg, &Cell::minLevel, &Cell::currentItem, &Cell::cellBackground,
            &Cell::avatarCircleBackground>()
      .handlers<&Cell::HandleClick>();
}

void AvatarItemRow::ScrollCellIndex(int index) {
  auto& popup = *node().inParents<SelectAvatarPopup>();
  for (size_t i = 0; i < cells.size(); ++i) {
    // With three cells, row 2 takes the entries 6, 7 and 8. If there are just 8 entries, index 8
    // is past the end and the third cell is hidden.
    const size_t at = static_cast<size_t>(index) * cells.size() + i;
    const bool filled = at < popup.avatarEntities.size();
    cells[i]->node().setActive(filled);
    if (filled) cells[i]->Show(popup, popup.avatarEntities[at]);
  }
}

void AvatarItemRow::describe(Describe& t) { t.members<&AvatarItemRow::cells>(); }

// ---- The popup

void SelectAvatarPopup::started() { coin->setText(std::to_string(player().coin->amount)); }

SelectAvatarPopup& SelectAvatarPopup::OpenPopup(PreviewAvatar& avatar) {
  startingAvatar_ = avatar;
  userAvatar->CloneAvatar(avatar);
  return *this;
}

// What is owned comes first within its level.
void SelectAvatarPopup::ChangeContent(const AvatarSelectionPopupModel& shown, OnChosen onChosen) {
  model_ = shown;
  onChosen_ = std::move(onChosen);
  title->setKey(shown.Title);
  avatarEntities = shown.Entities;
  // Sorts the copy, so `model_` goes back to the caller in the order in which it came. The id
  // settles what the other keys leave equal.
  std::ranges::sort(avatarEntities, {}, [](const Entry& entry) {
    return std::tuple(entry->level, entry->priority, entry->price, entry->id);
  });
  const size_t columns = AvatarItemRow().cells.size();
  // Rounded up: 7 parts in 3 columns make (7 + 2) / 3 = 3 rows, and no parts make 0.
  avatarInitOnStart->totalCount = static_cast<int>((avatarEntities.size() + columns - 1) / columns);
  avatarInitOnStart->RefillCells();
}

void SelectAvatarPopup::ChooseItem(const Entry& entry, bool isCurrent) {
  userAvatar->ChangeAPart(GetTitle(), *entry);
  buttons->setActive(!isCurrent);
  // What the player already wears can be looked at but is no choice, so the buttons go with it.
  choice_ = isCurrent ? nullptr : entry;
}

void SelectAvatarPopup::CancelBuy() {
  buttons->setActive(false);
  // Copies the whole avatar that OpenPopup was given, which undoes every part tried on since, not
  // just the last.
  if (startingAvatar_) userAvatar->CloneAvatar(*startingAvatar_);
  choice_ = nullptr;
}

void SelectAvatarPopup::ConfirmBuy() {
  ClosePopup();
  onChosen_(model_, choice_);
}

void SelectAvatarPopup::ClosePopup() { SceneNavigator::BackFrom(*this); }

void SelectAvatarPopup::describe(Describe& t) {
  using Popup = SelectAvatarPopup;
  t.members<&Popup::title, &Popup::coin, &Popup::userAvatar, &Popup::avatarInitOnStart, &Popup::buttons>()
      .handlers<&Popup::ConfirmBuy, &Popup::CancelBuy, &Popup::ClosePopup>();
}

}  // namespace velmora
