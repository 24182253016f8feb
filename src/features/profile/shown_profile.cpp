#include "features/profile/shown_profile.h"

#include "ui/bars/tab_bar.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"

namespace velmora::ShownProfile {

void Open(const AbstractPlayer& player, Ref<Node> parent, bool force) {
  Loading::SetActive(true);
  statistics = std::make_shared<PlayerStatistics>(player);
  auto loaded = [parent, force](const Json&) {
    Loading::SetActive(false);
    if (!parent) return;
    if (auto* bar = TabBar::Find()) bar->HideTabBar();
    if (auto* page = SceneNavigator::OpenClonedState(Pages::Original(Page::Profile), parent, {.force = force}))
      Pages::SetUp(Page::Profile, *page);
  };
  statistics->GetStat(loaded, [parent](const Json& reply) {
    Loading::SetActive(false);
    if (parent) LinkPopup::Setup(reply, parent);
  });
}

}  // namespace velmora::ShownProfile
