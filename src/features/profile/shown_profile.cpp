#include "features/profile/shown_profile.h"

#include "ui/pages.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora::ShownProfile {

void Load(const AbstractPlayer& player, Action onLoaded) {
  const Waiting wait;
  statistics = std::make_shared<PlayerStatistics>(player);
  statistics->GetStat(wait.then(onLoaded), wait.failed());
}

void Open(const AbstractPlayer& player, Ref<Node> parent, bool force) {
  Load(player, [parent, force] {
    if (!parent) return;
    if (auto* page = SceneNavigator::OpenClonedState(Pages::Original(Page::Profile), parent,
                                                     {.bars = NoBars, .force = force}))
      Pages::SetUp(Page::Profile, *page);
  });
}

}  // namespace velmora::ShownProfile
