#pragma once
#include <vector>

#include "engine/node.h"
#include "model/clan/clan_model.h"

namespace velmora {

namespace ClanAdsFetcher {

// Those of clans that would take the player.
void FetchAdvertiseList(Callback<const std::vector<ClanAdvertModel>&> onSuccess, Reply onFailure);

}  // namespace ClanAdsFetcher

// The board on which clans look for members. It is read once; a tap on an advert shows its clan.
class ClanAdTabController : public Component {
 public:
  Ref<Node> clanAdCard;  // template
  Ref<Node> clanAdLayout;
  Ref<Node> noAds;  // in place of the cards

  void LoadAds();

  void enabled() override;
  static void describe(Describe& t);

 private:
  void ShowAdCards(const std::vector<ClanAdvertModel>& adverts);
  void ClanAdOnClick(const ClanAdvertModel& advert);

  bool isLoaded_ = false;
};

}  // namespace velmora
