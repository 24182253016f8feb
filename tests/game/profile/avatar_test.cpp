/*
 * Builds avatars from part numbers and checks which pictures end up on their layers. Parts go in
 * through CreateAvatar or through a PreviewAvatar, and seen() turns the layers into one line of
 * text to compare. A further test merges chosen parts into a model without drawing anything, and
 * another runs the changing avatar of a scene through its cycle. The local player and the language
 * are static, so the tests that change them set them again at their end.
 */
#include <algorithm>
#include <random>

#include "engine/resources.h"
#include "engine/scene_file.h"
#include "features/profile/avatar_animation.h"
#include "features/profile/avatar_parts.h"
#include "features/profile/avatar_preview.h"
#include "model/local_player.h"
#include "support/content_fixture.h"
#include "ui/avatar_controller.h"

namespace velmora {
namespace {

// What is seen of an avatar, from below: "62 1 67 - -" is the plain one.
std::string seen(const AvatarController& avatar) {
  std::string parts;
  for (const Image* layer : avatar.layers()) {
    // The slash in "/-" lets a hidden layer go through the same cut as a name like
    // Images/hairs/100, of which 100 is left. A name without a slash stays whole, since npos + 1
    // is 0.
    const std::string picture = layer->alpha() > 0 ? layer->picture().name : "/-";
    parts += picture.substr(picture.rfind('/') + 1) + " ";
  }
  return parts;
}

struct Avatars : ContentTest {
  AvatarController& avatar = instantiate("avatar", root).need<AvatarController>();
};

TEST_F(Avatars, ShowTheirPartsOrThePlainOnes) {
  // The text lists face, eye, mouth, hair and special, which is not the order of the model's
  // fields. Numbers that fit no part fall back: face 4711 becomes 62 and special -5 leaves its
  // layer hidden.
  const std::pair<AvatarModel, const char*> players[] = {
      {{.face = 64, .special = 195, .mouth = 70, .eye = 8, .hair = 101}, "64 8 70 101 195 "},
      {{.face = 1, .special = 1, .mouth = 1, .eye = 1, .hair = 1}, "62 1 67 - - "},  // a row is used again
      {{}, "62 1 67 - - "},                                                          // never read
      {{.face = 4711, .special = -5, .mouth = 68, .eye = 2, .hair = 100}, "62 2 68 100 - "},
  };
  // The same avatar takes on one player after the other, so the second one also proves that the
  // hair and special of the first are hidden again.
  for (const auto& [player, parts] : players) {
    avatar.CreateAvatar(player);
    EXPECT_EQ(seen(avatar), parts);
  }
}

TEST_F(Avatars, ShowDownloadedHairTheNextTime) {
  PictureServer server(keys().authority);
  server.put("/hair.png", {*Files::read(Resources::find(Resources::Kind::Picture, "Images/hairs/100"))});
  // The entry of hair 120 is pointed at the local server, which hands out the picture of hair 100
  // under that address.
  manager().AvatarData()->GetAvatarComponent(120)->url = server.address("/hair.png");
  avatar.CreateAvatar({.hair = 120});
  player.settle();
  // Even after the download has settled, the avatar that asked for it keeps its hair hidden. It
  // takes another CreateAvatar to show the picture.
  EXPECT_EQ(avatar.hairImage->alpha(), 0);
  avatar.CreateAvatar({.hair = 120});
  EXPECT_EQ(avatar.hairImage->alpha(), 1);
}

TEST_F(Avatars, AreTriedOnAndPutBack) {
  LocalPlayer::ResetInstance();
  *LocalPlayer::GetInstance().avatar = {.face = 63, .eye = 5, .hair = 1};
  auto& shop = instantiate("avatar_preview", root).need<PreviewAvatar>();
  auto& popup = instantiate("avatar_preview", root).need<PreviewAvatar>();
  const auto look = [](PreviewAvatar& preview) { return seen(preview.node().need<AvatarController>()); };
  const auto expectClone = [&] {
    popup.CloneAvatar(shop);
    const auto from = shop.node().need<AvatarController>().layers(),
               to = popup.node().need<AvatarController>().layers();
    // Alpha is compared besides the texture, because a hidden layer has to arrive hidden too.
    for (size_t i = 0; i < to.size(); ++i) {
      EXPECT_EQ(to[i]->alpha(), from[i]->alpha()) << i;
      EXPECT_EQ(to[i]->texture(), from[i]->texture()) << i;
    }
  };

  shop.ResetToCurrentAvatar();
  EXPECT_EQ(look(shop), "63 5 67 - - ");
  shop.ChangeAPart("Hair", *manager().AvatarData()->GetAvatarComponent(103));
  // A special whose picture can't be fetched leaves its layer hidden and doesn't disturb the hair
  // tried on just before.
  shop.ChangeAPart("Special", {.id = 5000, .url = "https://localhost:1/not/here/yet.png"});
  EXPECT_EQ(look(shop), "63 5 67 103 - ");
  expectClone();
  shop.ResetToCurrentAvatar();
  EXPECT_EQ(look(shop), "63 5 67 - - ");
  // The popup still wears hair 103 from the first cloning, so this one has to take a part away.
  expectClone();
  LocalPlayer::ResetInstance();
}

TEST_F(Avatars, TakeChosenPartsWithoutTheirSign) {
  AvatarModel worn{.face = 62, .special = 1, .mouth = 67, .eye = 1, .hair = 1};
  const auto entry = [](int id) {
    return std::make_shared<AvatarComponentModel>(AvatarComponentModel{.id = id});
  };
  // Hair -5 is worn as 5 and special -1 as 1, while face 64 stays as it is. Mouth and eye aren't
  // among the choices and keep their values.
  ApplyChangedParts({{"Hair", entry(-5)}, {"Special", entry(-1)}, {"Face", entry(64)}}, worn);
  EXPECT_EQ(worn, (AvatarModel{.face = 64, .special = 1, .mouth = 67, .eye = 1, .hair = 5}));
}

// The avatar of the sign-in screen.
TEST_F(Avatars, ChangeIntoOtherPeople) {
  const auto scene = SceneFile::scene("Loading Scene International");
  Node& shown = root.add(scene->inChildren<AvatarAnimationController>(true)->node().clone());
  const auto& layers = shown.need<AvatarAnimationController>().layers;
  const auto look = [&] {
    std::string all;
    for (const auto& layer : layers) all += layer->texture() ? layer->picture().name + " " : "missing ";
    return all;
  };
  std::vector<std::string> looks;
  // One round takes 1 + 1.13 = 2.13 seconds and is looked at one second in, so that the look is
  // read between two changes.
  for (int i = 0; i < 16; ++i) {
    player.step(1);
    looks.push_back(look());
    player.step(1.13);
  }
  // The second eight looks repeat the first eight in the same order. Sorting and dropping
  // duplicates then leaves eight, so no look comes twice within a cycle.
  EXPECT_EQ(std::vector(looks.begin(), looks.begin() + 8), std::vector(looks.begin() + 8, looks.end()));
  std::ranges::sort(looks);
  EXPECT_EQ(std::ranges::unique(looks).begin() - looks.begin(), 8);

  // The changes are called directly here, without waiting for time to pass. A layer without a
  // texture would show up as "missing" in the text.
  Localization::currentLanguage = Language::Fa;
  const std::string face = layers[0]->picture().name;
  for (int i = 0; i < 100; ++i) {
    shown.need<AvatarAnimationController>().ChangeAvatar();
    EXPECT_EQ(look().find("missing"), std::string::npos) << look();
  }
  EXPECT_EQ(layers[0]->picture().name, face);
  Localization::currentLanguage = Language::Ar;
}

// Forty players as lists show them: look at build/debug/avatars.png after a change to the art.
TEST_F(Avatars, LookGoodTogether) {
  avatar.node().destroy();
  // A fixed seed draws the same numbers in each run, and the braces below evaluate their draws
  // from left to right, so pictures can be compared as long as the catalogue stays the same.
  std::mt19937 random(7);
  const auto parts = manager().AvatarData();
  const auto any = [&](const AvatarDataModel::Entries& kind) { return kind[random() % kind.size()]->id; };
  for (int i = 0; i < 40; ++i) {
    Node& node = instantiate("avatar", root);
    node.setSize({180, 180});
    // Five columns and eight rows: the last one, i = 39, stands at x = 400 and y = 840 - 7 * 225 =
    // -735.
    node.setPosition({-400.0f + i % 5 * 200, 840.0f - i / 5 * 225});
    node.need<AvatarController>().CreateAvatar({any(parts->faces), i % 2 ? 1 : any(parts->specials),
                                                any(parts->mouths), any(parts->eyes), any(parts->hairs)});
  }
  player.settle();
  player.picture(BUILD_DIR "/avatars.png");
  EXPECT_EQ(player.errors(), std::vector<std::string>());
}

}  // namespace
}  // namespace velmora
