/*
 * Loads a player's statistics and opens the profile page only once they have come, with
 * `statistics` as the way to hand them over.
 */
#include "features/profile/shown_profile.h"

#include "ui/pages.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora::ShownProfile {

void Open(const AbstractPlayer& player, Ref<Node> parent, bool force) {
  const auto loaded = std::make_shared<PlayerStatistics>(player);
  auto open = [loaded, parent, force] {
    if (!parent) return;
    // Set only now, so a load that fails leaves the former player's figures in place.
    statistics = loaded;
    if (auto* page = SceneNavigator::OpenClonedState(Pages::Original(Page::Profile), parent,
                                                     {.bars = NoBars, .force = force}))
      Pages::SetUp(Page::Profile, *page);
  };
  const Waiting wait;
  loaded->GetStat(wait.then(open), wait.failed());
}

}  // namespace velmora::ShownProfile
