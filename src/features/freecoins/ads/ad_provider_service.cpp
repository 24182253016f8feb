/*
 * Keeps the slots for rewarded, native and interstitial ads and finds them by id for those who
 * want to show one. Initialize() comes first, but the slots are made only when the ad network
 * reports that it is ready. Until then the lists are empty, so nothing is available and a rewarded
 * video fails at once.
 */
#include "features/freecoins/ads/ad_provider_service.h"

#include "config/ad_placement_ids.h"
#include "config/server_flags.h"
#include "core/localization.h"

namespace velmora {

namespace {

// The key is a pointer to a member, so one search serves slots known by unit and those known by
// zone. The slot still belongs to the list; null means that none matches.
template <class Slot>
Slot* find(const std::vector<std::unique_ptr<Slot>>& slots, const std::string Slot::*key,
           const std::string& zoneId) {
  for (const auto& slot : slots)
    if ((*slot).*key == zoneId) return slot.get();
  return nullptr;
}

// The server may switch a place off while its ad is loaded.
bool IsNativeZoneEnabled(const std::string& adUnitId) {
  if (adUnitId == AdPlacementIds::GameSceneNativeUnitId()) return ServerFlags::tapsellGameSceneEnabled;
  if (adUnitId == AdPlacementIds::GameExitUnitId()) return ServerFlags::tapsellBannersEnabled;
  // Any other unit counts as one of the question scene, so both of its places hang on one flag.
  return ServerFlags::tapsellQuestionSceneEnabled;
}

}  // namespace

void AdProviderService::Initialize() {
  using namespace AdPlacementIds;
  // The modes are read only here; a later change adds or removes no interstitial. The list must be
  // complete before the network starts, since the completion handler builds its slots from it.
  if (ServerFlags::pvpInterstitialMode != CategoryInterstitialMode::INACTIVE)
    interstitialUnits_.push_back({PvpInterstitialUnitId(), PvpInterstitialZone});
  if (ServerFlags::tournamentInterstitialMode != TournamentInterstitialMode::INACTIVE)
    interstitialUnits_.push_back({TournamentInterstitialUnitId(), TournamentInterstitialZone});
  initialized_ = true;
  AdNetwork::initialize({this, &AdProviderService::HandleInitializationCompletion});
}

void AdProviderService::HandleInitializationCompletion() {
  using namespace AdPlacementIds;
  for (auto unit : {FreeCoinUnitId(), ExtraGameUnitId(), StarLeagueUnitId(), WheelOfFortuneUnitId()})
    rewardedSlots_.push_back(std::make_unique<RewardedAdSlot>(unit));
  // A place that is switched off at this moment gets no item, so switching it on later brings no
  // ad.
  for (auto unit :
       {GameSceneNativeUnitId(), QuestionScene1UnitId(), QuestionScene2UnitId(), GameExitUnitId()})
    if (IsNativeZoneEnabled(unit)) nativeItems_.push_back(std::make_unique<NativeAdItem>(unit));
  for (const auto& unit : interstitialUnits_)
    interstitialSlots_.push_back(std::make_unique<InterstitialAdSlot>(unit.unitName, unit.unitId));
  // Only rewarded and native ads are requested here, after all slots have been made.
  for (auto& slot : rewardedSlots_) slot->RequestNewAd();
  for (auto& item : nativeItems_) item->RequestNativeAd();
}

bool AdProviderService::IsRewardedVideoAvailable(const std::string& zoneId) const {
  auto* slot = find(rewardedSlots_, &RewardedAdSlot::adUnitId, zoneId);
  return slot && slot->IsLoaded();
}

bool AdProviderService::IsBannerAvailable(const std::string& zoneId) const {
  // Asks for the flag again, because GetBanner() returns a loaded ad whatever the flag says.
  return GetBanner(zoneId) && IsNativeZoneEnabled(zoneId);
}

std::shared_ptr<const NativeAd> AdProviderService::GetBanner(const std::string& zoneId) const {
  auto* item = find(nativeItems_, &NativeAdItem::adUnitId, zoneId);
  // The shared pointer keeps the ad alive for its user even if the item lets go of it.
  return item ? item->nativeAd : nullptr;
}

void AdProviderService::ShowRewardedVideo(Action onReward, AdFailure onFailure, const std::string& zoneId) {
  auto* slot = find(rewardedSlots_, &RewardedAdSlot::adUnitId, zoneId);
  if (!slot || !slot->IsLoaded())
    return onFailure(Localization::GetText("Failed_To_Show_Rewarded_Video"), AdFailureReason::AdFailed);
  // The callbacks have to be in place before the ad starts. If no ad is loaded, they never reach
  // the slot and onFailure is called directly.
  slot->SetShowCallbacks(onReward, onFailure);
  slot->ShowAd();
}

void AdProviderService::ShowInterstitial(const std::string& zoneId, Action finishCallback,
                                         Action leavingAppCallback) {
  // Found by its zone, unlike the other kinds, which go by ad unit. Where the mode was INACTIVE
  // there is no slot, and neither callback runs.
  if (auto* slot = find(interstitialSlots_, &InterstitialAdSlot::zoneId, zoneId))
    slot->Show(finishCallback, leavingAppCallback);
}

}  // namespace velmora
