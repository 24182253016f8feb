/*
 * Fills and animates the banner of the special event that LocalPlayer holds, or hides it when
 * there is none or the feature is switched off. Setup asks for the pictures and hands the event to
 * Show; OnEnded and LogClick are the hooks overridden for the base class. The intro is a chain in
 * which each step starts the next: background, foreground, then both icons together.
 */
#include "features/events/special_event_controller.h"

#include "analytics/analytics_manager.h"
#include "config/app_constants.h"
#include "content/asset_update_manager.h"
#include "content/picture_files.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "model/local_player.h"

namespace velmora {
namespace {

const Registered<SpecialEventController> type("SpecialEventController");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// Both tweens start together, but only the scaling one is returned, so a `then` on the result
// waits for the scaling and not for the fade of 0.1 seconds.
Tween grow(Image& image, float seconds) {
  Tween::fade(image, 1, 0.1f);
  return Tween::scale(image.node(), {1, 1}, seconds);
}

}  // namespace

void SpecialEventController::Setup() {
  const bool any = AppConstants::specialEventsEnabled && me().specialEvent;
  if (!any) return node().setActive(false);
  LoadPictures();
  // A banner that is already active gets its new content without playing the intro again.
  if (!node().active()) PlayIntroAnimation();
  Show(*me().specialEvent);
}

void SpecialEventController::LoadPictures() {
  const SpecialEventModel& event = *me().specialEvent;
  const std::pair<const std::string&, Ref<Image>> pictures[] = {{event.backgroundUrl, backgroundImage},
                                                                {event.foregroundUrl, foregroundImage},
                                                                {event.iconUrl, backgroundIcon},
                                                                {event.iconBackgroundUrl, foregroundIcon}};
  // The order of the rows gives the names: the background is SpecialEventBG-1, iconBackgroundUrl
  // SpecialEventBG-4. Moving a row changes which url a name stands for.
  int number = 0;
  for (const auto& [url, image] : pictures) {
    Utils::UpdateCachedUrl(url, "SpecialEventBG-" + std::to_string(++number), false);
    AssetUpdateManager::Instance().LoadAndSetTexture(url, image.get());
  }
}

void SpecialEventController::PlayIntroAnimation() {
  grow(*backgroundImage, 0.4f).then({this, &SpecialEventController::AnimateTitleAndForeground});
}

void SpecialEventController::AnimateTitleAndForeground() {
  grow(*foregroundImage, 0.3f).then({this, &SpecialEventController::AnimateIcons});
}

void SpecialEventController::AnimateIcons() {
  grow(*foregroundIcon, 0.3f);
  grow(*backgroundIcon, 0.4f);
}

// With the event gone, the next Setup hides the node.
void SpecialEventController::OnEnded() { me().specialEvent.reset(); }

void SpecialEventController::LogClick(bool pageOpened) const {
  if (!pageOpened) return;
  AnalyticsManager::LogParamedEvent("Challenge Button Click",
                                    {{"PlayerId", me().id}, {"ChallengeID", title_}});
}

void SpecialEventController::describe(Describe& t) {
  using S = SpecialEventController;
  t.members<&S::eventButton, &S::eventTitle, &S::eventSubTitle, &S::backgroundImage, &S::foregroundImage,
            &S::backgroundIcon, &S::foregroundIcon>();
}

}  // namespace velmora
