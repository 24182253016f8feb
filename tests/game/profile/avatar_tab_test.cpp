/*
 * Tries parts on in the avatar shop and checks the total, the hair shown and the question asked
 * before unsaved picks are lost. Parts go on through ChangeAvatar, while leaving goes through the
 * back key or a button outside the tab. The last test takes pictures of the shop, the confirmation
 * and the bill in each language.
 */
#include "features/profile/avatar_tab.h"

#include "app/application_manager.h"
#include "content/asset_update_manager.h"
#include "engine/controls/input.h"
#include "features/profile/select_avatar.h"
#include "support/main_fixture.h"
#include "support/template_pictures.h"

namespace velmora {
namespace {

// The shop's tab of avatars, and a button beside it that leads elsewhere.
struct AvatarTab : MainScreen {
  AvatarTabController* tab = nullptr;
  int left = 0;

  AvatarTab() {
    ApplicationManager::Instance();  // takes the back key
    AssetUpdateManager::Instance().Initialize();
    me.level = 5;
    *me.avatar = {.face = 62, .special = 1, .mouth = 70, .eye = 1, .hair = 100};
    Node& page = open().node();
    tab =
        SceneNavigator::OpenClonedState<AvatarTabController>(SceneFile::shared("avatar_shop"), page.parent());
    player.step(0.5);
    Node& away = instantiate("button", Stage::get().root());
    away.name = "Away";
    away.setAnchors({0, 0}, {0, 0});
    away.setPosition({300, 100});
    // A canvas of its own with order 8 lets the button be drawn and tapped above the page.
    away.add<Canvas>().setOrder(8);
    away.need<Button>().click = [this] { ++left; };
    player.step();
  }
  std::shared_ptr<AvatarComponentModel> part(int id) {
    return AssetUpdateManager::Instance().AvatarData()->GetAvatarComponent(id);
  }
  void pick(const char* kind, int id) { tab->ChangeAvatar({.Title = kind}, part(id)); }
  // Returns what follows the last slash of the picture's name, so "hair/100" would give "100".
  // Without a slash, npos + 1 is 0 and the whole name remains.
  std::string seen(const char* kind) {
    const auto& name = tab->avatar->node().child(kind)->need<Image>().picture().name;
    return name.substr(name.rfind('/') + 1);
  }
};

TEST_F(AvatarTab, AddsUpWhatIsTriedOnAndRefusesTheRest) {
  part(120)->price = 200;
  part(121)->price = 99;
  part(121)->percentage = 12.5;
  part(194)->price = 14;
  part(195)->price = 1;
  part(130)->price = 0;
  part(130)->level = 6;
  // Exactly 100 coins, so that a total of 100 is still allowed and anything more is refused.
  me.coin->amount = 100;
  struct Step {
    const char* kind;
    int id;
    const char *total, *hair;
  };
  // Hair 121 costs 99 less 12.5 percent, or 86.625, shown as 86; with special 194 the total is
  // 100. Hair 120 at 200 is too dear and leaves everything as it was. Special 195 replaces 194,
  // giving 86 + 1 = 87. Hair 130 is free but needs level 6, and the player has 5. Going back to
  // the worn hair 100 leaves just the 1 for the special.
  for (auto [kind, id, total, hair] : {Step{"Hair", 121, "86", "121"},
                                       {"Special", 194, "100", "121"},
                                       {"Hair", 120, "100", "121"},
                                       {"Special", 195, "87", "121"},
                                       {"Hair", 130, "87", "121"},
                                       {"Hair", 100, "1", "100"}}) {
    pick(kind, id);
    player.step(0.3);
    // A refused pick opens a message, which has to be closed before the next one.
    if (player.sees("Error")) player.tap("OK");
    player.step(0.3);
    EXPECT_EQ(tab->totalPrice->text(), total) << id;
    EXPECT_EQ(seen("Hair"), hair) << id;
  }
}

TEST_F(AvatarTab, AsksBeforePicksAreLeftBehind) {
  // Nothing has been picked yet, so the button works at once.
  player.tap("Away");
  EXPECT_EQ(left, 1);

  for (bool byKey : {true, false}) {
    pick("Hair", 102);
    player.step();
    byKey ? player.back() : player.tap("Away");
    player.step(0.3);
    EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "AvatarPurchaseConfirmation");
    // The button's own action must not have run while the question is open.
    EXPECT_EQ(left, 1);
    // The tap comes while the window is still new and is ignored; a second later the same tap
    // works. Discarding restores the worn hair 100, and the button then leads away without asking.
    player.tap("Discard");  // too early
    EXPECT_TRUE(player.sees("AvatarPurchaseConfirmation"));
    player.step(1);
    player.tap("Discard");
    player.step(0.3);
    EXPECT_EQ(seen("Hair"), "100");
  }
  player.tap("Away");
  EXPECT_EQ(left, 2);

  // Back, back and back again within a second: the tab is left, and the game still takes touches.
  pick("Hair", 102);
  for (int i = 0; i < 3; ++i) {
    player.step(0.15);
    player.back();
  }
  player.step(0.4);
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "MainSceneController");
  EXPECT_TRUE(Input::enabled());
}

struct AvatarShop : TemplatePictures {};

TEST_P(AvatarShop, FitsItsTexts) {
  AssetUpdateManager::Instance().Initialize();
  const auto parts = AssetUpdateManager::Instance().AvatarData();
  auto& me = LocalPlayer::GetInstance();
  me.level = 30;
  me.coin->amount = 1250;
  *me.avatar = {.face = 64, .special = 1, .mouth = 70, .eye = 2, .hair = 101};
  Node& shop = instantiate("avatar_shop", page);
  shop.name = "ShopController";
  shop.setSizeDelta({0, -272});
  shop.setY(-136);
  auto& tab = shop.need<AvatarTabController>();
  // Shows all banners at once, so that the texts of each appear in the picture.
  for (auto& banner : tab.avatarSalesManager->salesBanners) banner->setActive(true);
  picture("avatar-shop");
  tab.ChangeAvatar({.Title = "Hair"}, parts->GetAvatarComponent(123));
  tab.ChangeAvatar({.Title = "Special"}, parts->GetAvatarComponent(203));
  picture("avatar-shop-chosen");
  // The order matters: the confirmation and the bill are opened from the picks made above.
  tab.OpenAvatarConfirmationPopup();
  picture("avatar-confirmation");
  tab.PurchaseAvatar();
  picture("avatar-bill");
  // The player is shared by all tests, and the next language must not start with this level, these
  // coins or this avatar.
  LocalPlayer::ResetInstance();
}

IN_EVERY_LANGUAGE(AvatarShop);

}  // namespace
}  // namespace velmora
