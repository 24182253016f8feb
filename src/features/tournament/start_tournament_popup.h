#pragma once
#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/label.h"
#include "engine/node.h"
#include "ui/badge_view.h"

namespace velmora {

// The way into a new tournament: what there is to win, and what it costs, a heart or a video. Only so many
// videos count, and the next one after a while.
class StartTournamentPopup : public Component {
 public:
  Ref<Button> videoAdBtn;
  Ref<Node> videoAdBtnText;     // with its sign
  Ref<Label> videoAdTimer;      // in its place, until the next video counts
  Ref<BadgeView> videoAdBadge;  // how many are left

  void StartTournamentByHeart() { attend(false); }
  void StartTournamentByWatchingVideoAd();
  void ClosePopup();

  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void OnAdRewarded();
  Routine AttendAfterAd();
  void attend(bool withAd);
  void OnAttended(const Json& reply, bool withAd);

  bool waitsAfterAd_ = false;
};

}  // namespace velmora
