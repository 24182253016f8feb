#pragma once
#include <memory>
#include <string>
#include <vector>

#include "content/catalogues.h"
#include "content/picture_loader.h"

namespace velmora {

// The catalogues on this device, and the pictures that they and the server name. They come with the game and
// grow by the server's updates. An empty list stands for a catalogue that isn't there.
class AssetUpdateManager : public PictureLoader {
 public:
  static AssetUpdateManager& Instance();  // made at its first use; survives scenes, not a reload

  // At the first start, with newer catalogues than the stored ones, and when the player has chosen another
  // language since: the catalogues have texts.
  static bool MustInitialize();
  void Initialize();                   // before anything else is asked here
  static int GetAssetUpdateVersion();  // of the stored catalogues
  static void SetAssetUpdateVersion(int version);

  // Asks for newer catalogues and takes them in. `done` runs in any case.
  void SendRequestAssetUpdate(Action done);
  void ApplyAssetUpdate(const Json& reply);

  // One object for all: a change is seen by every later reader. None when there is no catalogue at all.
  std::shared_ptr<AvatarDataModel> AvatarData();
  std::string GetAvatarUrl(int id);                     // empty when there is no such part
  bool GetAvatarTextureById(int id, Image& image);      // false when it isn't here (yet)
  void SetAvatarPurchase(const std::vector<int>& ids);  // owned from now on, until the player changes

  std::vector<RewardComponentModel> GetRewardData();
  std::vector<BoosterComponentModel> GetBoosterData();
  std::vector<ReasonComponentModel> GetReasonData();
  std::vector<ShopPackageComponentModel> GetCoinData();
  std::vector<ShopPackageComponentModel> GetHeartData();

 private:
  std::shared_ptr<AvatarDataModel> avatarData_;
};

// The ids of the avatar parts that a player owns, from "purchased_items" of a reply.
std::vector<int> GetAllAvatarIds(const Json& purchasedItems);

}  // namespace velmora
