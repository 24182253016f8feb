/*
 * Checks the catalogues of rewards, boosters, reasons, coins, hearts and avatar parts that the
 * game keeps in files. Initialize seeds them, and MustInitialize tells whether that is due: at the
 * first start, after a change of language, with a newer asset version or when storing failed.
 * ApplyAssetUpdate merges what the server delivers into the stored entries by id, and the stored
 * version number records how far those updates have come.
 */
#include "core/file_helper.h"
#include "engine/preferences.h"
#include "support/content_fixture.h"

namespace velmora {
namespace {

using StoredCatalogues = ContentTest;

TEST_F(StoredCatalogues, AreSeededAtTheFirstStartOnly) {
  manager().Initialize();
  EXPECT_EQ(AssetUpdateManager::GetAssetUpdateVersion(), 188);
  EXPECT_FALSE(manager().MustInitialize());
  EXPECT_FALSE(manager().GetRewardData().empty());
  EXPECT_FALSE(manager().GetBoosterData().empty());
  EXPECT_FALSE(manager().GetReasonData().empty());
  EXPECT_FALSE(manager().GetCoinData().empty());
  EXPECT_FALSE(manager().GetHeartData().empty());

  // What an update has brought is still there after a restart.
  manager().ApplyAssetUpdate(*Json::parse(
      R"({"data": {"asset_version": 300, "new_reasons": [{"id": 77, "text": "جديد", "status": "ACTIVE"}]}})"));
  // A restart must read the files back and not seed again, or entry 77 would be lost.
  reload();
  EXPECT_EQ(manager().GetReasonData().back().id, 77);
  EXPECT_EQ(AssetUpdateManager::GetAssetUpdateVersion(), 300);
}

TEST_F(StoredCatalogues, SpeakTheLanguageThatThePlayerHasChosenSince) {
  manager().Initialize();
  // Kept as a copy, because the second Initialize replaces the entries.
  const std::string title = manager().GetReasonData()[0].title;
  Localization::currentLanguage = Language::Eng;
  ASSERT_TRUE(manager().MustInitialize());
  manager().Initialize();
  EXPECT_EQ(manager().GetReasonData()[0].title, "Wrong answer");
  EXPECT_NE(title, "Wrong answer");
  EXPECT_FALSE(manager().MustInitialize());
  // The language is static, so it is put back for the tests that follow.
  Localization::currentLanguage = Language::Ar;
}

TEST_F(StoredCatalogues, ComeAnewWithANewerGame) {
  manager().Initialize();
  // The seeded files carry 188; a game that expects 189 has to seed again.
  AppConstants::assetVersion = 189;
  ASSERT_TRUE(manager().MustInitialize());
  manager().Initialize();
  EXPECT_FALSE(manager().MustInitialize());
}

TEST_F(StoredCatalogues, ComeBackWhenOneIsDamaged) {
  manager().Initialize();
  // An empty file counts as damaged, and asking for the data is enough to bring it back.
  Files::write(FileBytesIO::GetPath("ReasonDataModel"), "");
  EXPECT_FALSE(manager().GetReasonData().empty());
  // Seeding again loses what updates up to 300 had brought, so the version has to fall back to 188
  // along with the data.
  manager().SetAssetUpdateVersion(300);
  Files::write(FileBytesIO::GetPath("AvatarDataModel"), R"({"hairs": [{"id")");
  ASSERT_TRUE(manager().AvatarData());
  EXPECT_FALSE(manager().AvatarData()->faces.empty());
  EXPECT_EQ(AssetUpdateManager::GetAssetUpdateVersion(), 188)
      << "else the server would never send its update again";
}

TEST_F(StoredCatalogues, LetTheGameStartThoughTheyCannotBeStored) {
  // This makes a folder with something in it where the file should go, so the file can't be
  // written.
  std::filesystem::create_directories(FileBytesIO::GetPath("AvatarDataModel/in the way"));
  manager().Initialize();
  EXPECT_TRUE(manager().MustInitialize()) << "the next start tries again";
  EXPECT_FALSE(manager().AvatarData());
  EXPECT_FALSE(player.errors().empty());
}

TEST_F(StoredCatalogues, HaveAPictureForEachAvatarPart) {
  for (const std::string& picture : manager().AvatarData()->GetAllUrls())
    EXPECT_TRUE(Textures::find(picture)) << picture;
}

TEST_F(StoredCatalogues, TakeDeliveredEntriesInByTheirIds) {
  // Returns the ids after a merge and marks delivered entries with "+". A delivered entry removes
  // all stored ones with its id and goes to the end, so 1 2 3 with a new 2 becomes 1 3 2+. Ids are
  // case-sensitive, and an id delivered twice leaves one entry.
  const auto merged = [](std::vector<std::string> stored, const std::vector<std::string>& delivered) {
    std::vector<BoosterComponentModel> entries, news;
    for (const auto& id : stored) entries.push_back({.id = id, .title = "old"});
    for (const auto& id : delivered) news.push_back({.id = id, .title = "new"});
    UpdateData(news, entries);
    std::string result;
    for (const auto& entry : entries) result += entry.id + (entry.title == "new" ? "+ " : " ");
    return result;
  };
  EXPECT_EQ(merged({"1", "2", "3"}, {"2"}), "1 3 2+ ");
  EXPECT_EQ(merged({"a", "A"}, {"a"}), "A a+ ");
  EXPECT_EQ(merged({"7", "8", "7"}, {"7"}), "8 7+ ");
  EXPECT_EQ(merged({}, {"1", "1"}), "1+ ");
}

TEST_F(StoredCatalogues, MergeAvatarPartsIntoWhatEverybodySees) {
  // Fetched before the update, so the checks on parts show that the merge changes the shared
  // object and doesn't put another in its place.
  const auto parts = manager().AvatarData();
  const size_t hairs = parts->hairs.size();
  manager().ApplyAssetUpdate(*Json::parse(R"({"data": {"asset_version": "189", "new_avatars":
      {"eyes": [{"id": 5, "url": "Images/eyes/6", "price": 12.0}, {"id": 9000, "url": "Images/eyes/7"}]}}})"));
  // A kind of part that the update doesn't mention stays as it was.
  EXPECT_EQ(parts->hairs.size(), hairs);
  EXPECT_EQ(parts->eyes.back()->id, 9000);
  EXPECT_EQ(manager().GetAvatarUrl(5), "Images/eyes/6");
  EXPECT_EQ(manager().GetAvatarUrl(4711), "");
}

TEST_F(StoredCatalogues, ForgetWhatTheLastPlayerOwned) {
  // Ids may come as numbers or as strings, and a null list adds nothing.
  const auto owned =
      GetAllAvatarIds(*Json::parse(R"({"avatars": {"hairs": [115], "skins": ["63"], "eyes": null}})"));
  EXPECT_EQ(owned, (std::vector<int>{115, 63}));
  // 4711 is no known part and has to be passed over.
  manager().SetAvatarPurchase({115, 4711});
  EXPECT_TRUE(manager().AvatarData()->GetAvatarComponent(115)->isPurchased);
  EXPECT_EQ(manager().AvatarData()->GetAvatarComponent(115)->price, 0);

  // The update is applied while 115 is marked as owned. After the reload the mark and the price of
  // 0 must be gone, so neither may end up in the stored catalogue.
  manager().ApplyAssetUpdate(*Json::parse(R"({"data": {"new_avatars": {"eyes": []}}})"));
  reload();
  EXPECT_FALSE(manager().AvatarData()->GetAvatarComponent(115)->isPurchased);
  EXPECT_GT(manager().AvatarData()->GetAvatarComponent(115)->price, 0);
}

}  // namespace
}  // namespace velmora
