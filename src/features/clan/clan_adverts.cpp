/*
 * Fetches the adverts of clans, shows them as cards and opens a clan's profile when its card is
 * tapped. The tab loads when it is enabled and stops doing so once a reply has been shown. The tap
 * goes from the card to the tab, and then to the profile popup, which gets a callback that logs
 * the click.
 */
#include "features/clan/clan_adverts.h"

#include "analytics/analytics_manager.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "engine/describe.h"
#include "features/clan/clan_cell.h"
#include "features/clan/clan_profile_popup.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ClanAdTabController> type("ClanAdTabController");

void LogClanAdClick(const ClanModel& clan, int category) {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent("ClanAdsClicked", {{"PlayerID", me.id},
                                                       {"PlayerLVL", me.level},
                                                       {"PlayerCurrentCoin", me.coin->amount},
                                                       {"ClanID", clan.id},
                                                       {"AdCategory", category},
                                                       {"ClanScore", clan.score},
                                                       {"ClanPrivacy", clan.type}});
}

}  // namespace

void ClanAdsFetcher::FetchAdvertiseList(Callback<const std::vector<ClanAdvertModel>&> onSuccess,
                                        Reply onFailure) {
  // Passed to request last, it turns the raw reply into the list that onSuccess receives.
  auto ParseAdvertiseList = [](const Json& reply) {
    std::vector<ClanAdvertModel> adverts;
    for (const auto& advert : reply["data"]["advertise"].items()) adverts.emplace_back(advert);
    return adverts;
  };
  request(ServerPaths::clanFetchAdvertisesForUser, {{"player_id", LocalPlayer::GetInstance().id}},
          RequestNames::fetchClanUserAds, onSuccess, onFailure, ParseAdvertiseList);
}

void ClanAdTabController::enabled() {
  // isLoaded_ is set only when a list arrives, so after a failure the next showing of the tab asks
  // again.
  if (!isLoaded_) LoadAds();
}

void ClanAdTabController::LoadAds() {
  const Waiting wait(*this);
  // LoadAds is also handed to the failure handler, so that the fetch can be repeated from there.
  ClanAdsFetcher::FetchAdvertiseList(wait.then(&ClanAdTabController::ShowAdCards),
                                     wait.failed(&ClanAdTabController::LoadAds));
}

void ClanAdTabController::ShowAdCards(const std::vector<ClanAdvertModel>& adverts) {
  // An empty list counts as loaded too: noAds is shown, and later showings do not ask again.
  isLoaded_ = true;
  noAds->setActive(adverts.empty());
  HierarchyUtils::FillList<ClanAdCardController>(
      *clanAdLayout, *clanAdCard, adverts, [this](auto& card, auto& advert) {
        card.SetupAdCard(advert, {this, &ClanAdTabController::ClanAdOnClick});
      });
}

void ClanAdTabController::ClanAdOnClick(const ClanAdvertModel& advert) {
  ClanProfilePopup::Open(
      advert.clan, JoinRequestSource::ADVERTISE, node().root(),
      [category = advert.category.id()](const ClanModel& clan) { LogClanAdClick(clan, category); });
}

void ClanAdTabController::describe(Describe& t) {
  using C = ClanAdTabController;
  t.members<&C::clanAdCard, &C::clanAdLayout, &C::noAds>();
}

}  // namespace velmora
