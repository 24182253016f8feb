/*
 * Plays the part of an ad network with a few adverts built into the game. The calls of
 * FullScreenAd, NativeAd and AdNetwork each start a routine on AdDesk, which waits a frame or the
 * script's loading time and then reports success or failure as the script says. A full-screen ad
 * that can be shown ends up in an AdCard, which sends the remaining events.
 */
#include "platform/ads.h"

#include <iterator>

#include "core/localization.h"
#include "core/settings.h"
#include "engine/stage.h"
#include "platform/ad_card.h"
#include "platform/links.h"

namespace velmora {

namespace {

// What a desktop's ads are about.
struct HouseAdvert {
  // The headline and body are keys of translated texts, the picture names a texture, and the link
  // names an entry of the settings.
  const char *headline, *body, *picture, *link;
};
constexpr HouseAdvert kAdverts[] = {
    {"Advert_Community", "Advert_Community_Text", "Images/popup/invite", "community"},
    {"Advert_Gifts", "Advert_Gifts_Text", "Images/popup/gift", "telegram"},
    {"Advert_Daily", "Advert_Daily_Text", "Images/logo/emblem", "instagram"},
};

// Each place in the game keeps its advert.
NativeAd advertFor(const std::string& unitId) {
  // With three adverts a hash of 7 picks index 1, the gifts. The same unit id gives the same
  // advert throughout a run.
  const auto& advert = kAdverts[std::hash<std::string>()(unitId) % std::size(kAdverts)];
  return {Textures::find(advert.picture),         Textures::find("icons/info"),
          Localization::GetText(advert.headline), Localization::GetText(advert.body),
          Localization::GetText("Advert_Visit"),  Settings::link(advert.link)};
}

constexpr const char* kNoFill = "no advert for this place";

}  // namespace

// Answers in later frames, as a network would.
class AdDesk : public Component {
 public:
  static AdDesk& get() { return Stage::get().single<AdDesk>("AdNetwork"); }

  Routine initialize(Action done) {
    co_await nextFrame();
    if (AdNetwork::script.answers) done();
  }

  Routine load(Ref<FullScreenAd> ad) {
    co_await seconds(AdNetwork::script.loadSeconds);
    // The ad may have been destroyed during the wait.
    if (!ad) co_return;
    ad->loaded_ = AdNetwork::script.fills;
    if (!ad->loaded_) ad->failedToLoad(kNoFill);
  }

  // Taken by value, because the routine goes on after its caller has returned and references could
  // dangle by then.
  Routine loadNative(std::string unitId, Callback<std::shared_ptr<const NativeAd>> loaded,
                     Callback<const std::string&> failed) {
    co_await seconds(AdNetwork::script.loadSeconds);
    if (AdNetwork::script.fills)
      loaded(std::make_shared<const NativeAd>(advertFor(unitId)));
    else
      failed(kNoFill);
  }

  Routine show(Ref<FullScreenAd> ad) {
    co_await nextFrame();
    if (!ad) co_return;
    const std::string error = AdNetwork::script.showError;
    if (!error.empty()) {
      ad->failedToShow(error);
      co_return;
    }
    // Used up from here on, so another showing needs a new load(). A failure to show leaves
    // loaded() unchanged.
    ad->loaded_ = false;
    AdCard::open(*ad, advertFor(ad->unitId));
  }
};

void AdNetwork::initialize(Action done) {
  auto& desk = AdDesk::get();
  desk.start(desk.initialize(std::move(done)));
}

void FullScreenAd::load() {
  auto& desk = AdDesk::get();
  desk.start(desk.load(this));
}

void FullScreenAd::show() {
  auto& desk = AdDesk::get();
  desk.start(desk.show(this));
}

void NativeAd::follow() const { Links::open(address); }

void NativeAd::load(const std::string& unitId, Callback<std::shared_ptr<const NativeAd>> loaded,
                    Callback<const std::string&> failed) {
  auto& desk = AdDesk::get();
  desk.start(desk.loadNative(unitId, std::move(loaded), std::move(failed)));
}

}  // namespace velmora
