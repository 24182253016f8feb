/*
 * Keeps the catalogues in files, fills them from the program's own data and merges the server's
 * updates into them. MustInitialize tells whether Initialize has to store the program's catalogues
 * first; after that, SendRequestAssetUpdate fetches an update and ApplyAssetUpdate writes it to
 * the files. Rewards, boosters, reasons and packages are read from their file at each call, so a
 * merge shows at the next one. Avatar parts are instead held in one shared object, which has to be
 * changed along with its file.
 */
#include "content/asset_update_manager.h"

#include "config/app_constants.h"
#include "config/local_data_loader.h"
#include "config/server_paths.h"
#include "core/file_helper.h"
#include "core/localization.h"
#include "engine/preferences.h"
#include "engine/stage.h"
#include "engine/wall.h"
#include "net/network.h"

namespace velmora {

namespace {

// These keys are in the preferences of installed games; under a new name the old value would no
// longer be found.
constexpr auto kVersion = "assetUpdateVersion";
constexpr auto kIsDue = "isLocalDataInitialized";  // 1 until it is
constexpr auto kLanguage = "localDataLanguage";

template <class Entry>
std::vector<Entry> readEntries(const Json& list) {
  std::vector<Entry> entries;
  for (const Json& json : list.items()) entries.push_back(readRecord<Entry>(json));
  return entries;
}

// False when they can't be stored: a full disk takes nothing else away.
bool storeOwn() { return Wall::around("storing the catalogues", &LocalDataLoader::LoadAll); }

// One that is missing or damaged comes anew with the others that the program has.
std::optional<Json> catalogue(const char* file) {
  // storeOwn stores all catalogues, not just this one, so it runs only when the file can't be
  // loaded. If storing fails, the empty result goes back to the caller.
  auto stored = FileBytesIO::LoadModel(file);
  return stored || !storeOwn() ? stored : FileBytesIO::LoadModel(file);
}

// Entry itself names its file and the list within it, so a new kind of catalogue needs only those
// two constants, an id and `fields`.
template <class Entry>
std::vector<Entry> load() {
  const auto stored = catalogue(Entry::file);
  return stored ? readEntries<Entry>((*stored)[Entry::list]) : std::vector<Entry>();
}

// A catalogue that isn't stored takes nothing in.
template <class Entry>
std::vector<Entry> merge(const Json& update) {
  // Loaded directly and not through catalogue(), which would store the program's own data first.
  auto stored = FileBytesIO::LoadModel(Entry::file);
  if (!stored || !update[Entry::list].isArray()) return {};
  const auto delivered = readEntries<Entry>(update[Entry::list]);
  auto entries = readEntries<Entry>((*stored)[Entry::list]);
  UpdateData(delivered, entries);
  Json list = Json::array();
  for (const Entry& entry : entries) list.add(writeRecord(entry));
  // The file is written anew with this list alone and with the members that `fields` names;
  // anything else that was in it is gone.
  FileBytesIO::SaveModel(Entry::file, Json::object({{Entry::list, list}}));
  // Just the delivered entries, not the merged list, so that the caller prefetches pictures for
  // these only.
  return delivered;
}

std::vector<ShopPackageComponentModel> packages(std::string_view type) {
  auto all = load<ShopPackageComponentModel>();
  std::erase_if(all, [&](const auto& package) { return package.package_type != type; });
  return all;
}

}  // namespace

// The reference is tested at each call, so an empty one is filled again.
AssetUpdateManager& AssetUpdateManager::Instance() {
  static Ref<AssetUpdateManager> instance;
  if (!instance) instance = Stage::get().single<AssetUpdateManager>("AssetUpdateManager");
  return *instance;
}

// One reason is enough: with 12 stored and an assetVersion of 15 the catalogues are due, even if
// the flag is 0 and the language is the same.
bool AssetUpdateManager::MustInitialize() {
  return Preferences::getInt(kIsDue, 1) == 1 || GetAssetUpdateVersion() < AppConstants::assetVersion ||
         Preferences::getText(kLanguage) != Localization::GetLanguageCode();
}

void AssetUpdateManager::Initialize() {
  // The flag and the language are written only after storing has worked; otherwise they stay as
  // they were and MustInitialize asks for another try.
  if (!storeOwn()) return;
  Preferences::setInt(kIsDue, 0);
  Preferences::setText(kLanguage, Localization::GetLanguageCode());
}

int AssetUpdateManager::GetAssetUpdateVersion() { return static_cast<int>(Preferences::getInt(kVersion)); }
void AssetUpdateManager::SetAssetUpdateVersion(int version) { Preferences::setInt(kVersion, version); }

void AssetUpdateManager::SendRequestAssetUpdate(Action done) {
  const Form form{{"device_size_id", 1}, {"asset_version", AppConstants::assetVersion}};
  Network::Post(AppConstants::baseUrl + ServerPaths::assetUpdate, form, "AssetUpdate",
                {this,
                 [done](AssetUpdateManager& self, const Json& reply) {
                   // The wall keeps an exception from a damaged reply away from the next line, so
                   // `done` still runs.
                   Wall::around("newer catalogues", [&] { self.ApplyAssetUpdate(reply); });
                   done();
                 }},
                {this, [done](AssetUpdateManager&) { done(); }});
}

void AssetUpdateManager::ApplyAssetUpdate(const Json& reply) {
  const Json& update = reply["data"];
  if (const auto held = AvatarData(); held && update["new_avatars"].isObject()) {
    const AvatarDataModel delivered(update["new_avatars"]);
    held->Merge(delivered);
    // What this player owns is held, too, but not for whoever comes after them.
    AvatarDataModel stored(FileBytesIO::LoadModel(AvatarDataModel::file).value_or(Json()));
    // Merged into a fresh copy from the file, because the held object may carry
    // SetAvatarPurchase's marks, which would otherwise be saved.
    stored.Merge(delivered);
    FileBytesIO::SaveModel(AvatarDataModel::file, stored.json());
    PrefetchImages(delivered.GetAllUrls());
  }
  for (const auto& reward : merge<RewardComponentModel>(update)) PrefetchImages({reward.image_url});
  for (const auto& package : merge<ShopPackageComponentModel>(update)) PrefetchImages({package.image_url});
  for (const auto& booster : merge<BoosterComponentModel>(update)) PrefetchImages({booster.image_url});
  merge<ReasonComponentModel>(update);
  // Comes last, so that an exception further up leaves the old version in place. Taking the same
  // update in again does no harm, since entries are replaced by id.
  SetAssetUpdateVersion(update["asset_version"].toInt(0));
}

// Only a catalogue that was found is kept; after a failure the next call tries again.
std::shared_ptr<AvatarDataModel> AssetUpdateManager::AvatarData() {
  if (avatarData_) return avatarData_;
  if (const auto stored = catalogue(AvatarDataModel::file))
    avatarData_ = std::make_shared<AvatarDataModel>(*stored);
  return avatarData_;
}

std::string AssetUpdateManager::GetAvatarUrl(int id) {
  const auto catalogue = AvatarData();
  const auto part = catalogue ? catalogue->GetAvatarComponent(id) : nullptr;
  return part ? part->url : "";
}

bool AssetUpdateManager::GetAvatarTextureById(int id, Image& image) {
  return LoadAndSetRawTexture(GetAvatarUrl(id), image);
}

// Changes the shared parts in memory and saves nothing. Ids that the catalogue doesn't have are
// skipped.
void AssetUpdateManager::SetAvatarPurchase(const std::vector<int>& ids) {
  const auto catalogue = AvatarData();
  for (const int id : ids)
    if (const auto part = catalogue ? catalogue->GetAvatarComponent(id) : nullptr) {
      part->isPurchased = true;
      part->price = part->priority = 0;
    }
}

std::vector<RewardComponentModel> AssetUpdateManager::GetRewardData() { return load<RewardComponentModel>(); }
std::vector<BoosterComponentModel> AssetUpdateManager::GetBoosterData() {
  return load<BoosterComponentModel>();
}
std::vector<ReasonComponentModel> AssetUpdateManager::GetReasonData() { return load<ReasonComponentModel>(); }
std::vector<ShopPackageComponentModel> AssetUpdateManager::GetCoinData() { return packages("COIN"); }
std::vector<ShopPackageComponentModel> AssetUpdateManager::GetHeartData() { return packages("HEART"); }

// Puts the ids of all kinds into one list, which is enough because an id is unique over the kinds:
// hairs 3 and 7 with eyes 12 give 3, 7, 12. The reply says "skins" where the catalogue says
// "faces".
std::vector<int> GetAllAvatarIds(const Json& purchasedItems) {
  std::vector<int> ids;
  for (const char* kind : {"hairs", "specials", "eyes", "mouths", "skins"})
    for (const Json& id : purchasedItems["avatars"][kind].items()) ids.push_back(id.toInt(0));
  return ids;
}

}  // namespace velmora
