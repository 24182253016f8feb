#include "config/local_data_loader.h"

#include <stdexcept>

#include "config/app_constants.h"
#include "core/file_helper.h"
#include "engine/preferences.h"
#include "engine/resources.h"

namespace velmora::LocalDataLoader {

namespace {

// Catalogues with texts exist once for each language, the Arabic one without an ending.
Json read(const std::string& resource) {
  auto text = Resources::read(Resources::Kind::Text, resource + "-" + Localization::GetLanguageCode());
  if (!text) text = Resources::read(Resources::Kind::Text, resource);
  auto catalogue = text ? Json::parse(*text) : std::nullopt;
  if (!catalogue || !catalogue->isObject())
    throw std::runtime_error("no catalogue in the resource " + resource);
  return *catalogue;
}

}  // namespace

void LoadAll() {
  FileBytesIO::SaveModel("AvatarDataModel", read("LocalData/Avatar"));
  FileBytesIO::SaveModel("RewardDataModel", read("LocalData/Reward"));
  FileBytesIO::SaveModel("BoosterDataModel", read("LocalData/Booster"));
  FileBytesIO::SaveModel("ShopPackageDataModel", read("LocalData/ShopPackage"));
  FileBytesIO::SaveModel("ReasonDataModel", read("LocalData/Reason"));
  // With the version of newer catalogues the server would see no need to send those again.
  Preferences::setInt("assetUpdateVersion", AppConstants::assetVersion);
}

}  // namespace velmora::LocalDataLoader
