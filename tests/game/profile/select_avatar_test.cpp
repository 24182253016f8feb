/*
 * Opens the popup for choosing a part of the avatar and checks what trying on, dropping and taking
 * do, and how cells show a part's state. The fixture copies the hair of the catalogue into a list
 * of its own, and show() opens the popup over it and notes what the callback reports. Entries that
 * decide the order of the cells have to be changed before show().
 */
#include "features/profile/select_avatar.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "support/main_fixture.h"

namespace velmora {
namespace {

// The hair of the catalogue, offered to a player of level 5 who wears number 110.
struct SelectAvatar : MainScreen {
  AvatarSelectionPopupModel hair{.Title = "Hair"};
  PreviewAvatar* preview = nullptr;
  SelectAvatarPopup* popup = nullptr;
  std::shared_ptr<std::vector<int>> chosen = std::make_shared<std::vector<int>>();  // 0: nothing

  SelectAvatar() {
    me.level = 5;
    me.avatar->hair = 110;
    AssetUpdateManager::Instance().Initialize();
    // The entries are copied, so a test can change levels and prices without touching the
    // catalogue.
    for (const auto& entry : AssetUpdateManager::Instance().AvatarData()->hairs)
      hair.Entities.push_back(std::make_shared<AvatarComponentModel>(*entry));
  }
  void show() {
    Node& page = open().node();
    preview = &instantiate("avatar_preview", page).need<PreviewAvatar>();
    preview->ResetToCurrentAvatar();
    // The preview is handed to the popup but needn't be seen itself.
    preview->node().setActive(false);
    popup = SceneNavigator::OpenClonedPopup<SelectAvatarPopup>(SceneFile::shared("select_avatar"), page);
    popup->OpenPopup(*preview).ChangeContent(
        hair, [chosen = chosen](const AvatarSelectionPopupModel&, const auto& entry) {
          chosen->push_back(entry ? entry->id : 0);
        });
    player.step(0.5);
  }
  // Ids may carry a minus sign, so they are compared without it. The id has to be in the list, as
  // the result is dereferenced unchecked.
  AvatarComponentModel& entry(int id) {
    return **std::ranges::find_if(hair.Entities, [id](const auto& e) { return std::abs(e->id) == id; });
  }
  // Rows hold three cells: index 4 is the second cell of the second row.
  AvatarItemCellScript& cell(size_t index) {
    auto* row = popup->avatarInitOnStart->content->child(index / 3)->get<AvatarItemRow>();
    return *row->cells[index % 3];
  }
  const TextureRef& triedOn() { return popup->userAvatar->node().child("Hair")->get<Image>()->texture(); }
};

TEST_F(SelectAvatar, APartIsTriedOnTakenOrDropped) {
  show();
  // A copy, since triedOn() returns a reference to the layer's own texture, which changes with the
  // next tap.
  const TextureRef worn = triedOn();
  player.tap(cell(1).node());
  player.tap(cell(4).node());
  player.step(0.5);
  picture("parts");
  EXPECT_NE(triedOn(), worn);
  player.tap("Drop");
  EXPECT_EQ(triedOn(), worn);
  EXPECT_FALSE(player.sees("Take"));
  // Read before taking, because that closes the popup.
  const int fifth = popup->avatarEntities[4]->id;
  player.tap(cell(4).node());
  player.tap("Take");
  player.step(0.5);
  // A single entry shows that trying on and dropping reported nothing.
  EXPECT_EQ(*chosen, std::vector{fifth});
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "MainSceneController");
}

TEST_F(SelectAvatar, WhatIsWornLockedOrOnSaleLooksSo) {
  for (int id : {110, 120, 130}) {  // to the front, in this order
    entry(id).level = -1;
    entry(id).priority = id;
    entry(id).isPurchased = false;
    entry(id).price = 250;
  }
  entry(120).percentage = 20;
  show();
  EXPECT_TRUE(player.sees("Worn"));
  EXPECT_TRUE(cell(0).currentItem->active());
  EXPECT_FALSE(cell(0).discountedPrice->node().active());
  // 20 percent off 250 leaves 200.
  EXPECT_EQ(cell(1).discountedPrice->text(), "200");
  EXPECT_FALSE(cell(1).minLevelBkg->active());
  player.tap(cell(0).node());
  EXPECT_FALSE(player.sees("Take"));  // it is on already

  // One level above the player's 5 locks the part. The cells are already drawn, so they show it
  // after a refresh.
  popup->avatarEntities[2]->level = 6;
  popup->avatarInitOnStart->RefreshCells();
  EXPECT_TRUE(cell(2).minLevelBkg->active());
}

}  // namespace
}  // namespace velmora
