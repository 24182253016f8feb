#include "features/profile/shown_profile.h"

#include "ui/bars/tab_bar.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"

namespace velmora::ShownProfile {

void Load(const AbstractPlayer& player, Ref<Node> parent, Action onLoaded) {
  Loading::SetActive(true);
  statistics = std::make_shared<PlayerStatistics>(player);
  auto loaded = [onLoaded](const Json&) {
    Loading::SetActive(false);
    onLoaded();
  };
  statistics->GetStat(loaded, [parent](const Json& reply) {
    Loading::SetActive(false);
    if (parent) LinkPopup::Setup(reply, parent);
  });
}

void Open(const AbstractPlayer& player, Ref<Node> parent, bool force) {
  Load(player, parent, [parent, force] {
    if (!parent) return;
    if (auto* bar = TabBar::Find()) bar->HideTabBar();
    if (auto* page =
            SceneNavigator::OpenClonedState(Pages::Original(Page::Profile), parent, {.force = force}))
      Pages::SetUp(Page::Profile, *page);
  });
}

}  // namespace velmora::ShownProfile
