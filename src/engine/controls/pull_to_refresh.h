#pragma once
#include "engine/controls/scroll_view.h"

namespace velmora {

// On a scroll view: pulling the content down beyond its start asks for new data. It stays in that state, its
// sign turning, until code ends it.
class PullToRefresh : public Component {
 public:
  Ref<ScrollView> view;
  Ref<Node> sign;  // follows the pull, then turns
  float distance = 160;
  Event<> refresh;

  bool refreshing() const { return refreshing_; }
  void EndRefreshing();

  void enabled() override;
  void lateUpdate() override;
  static void describe(Describe& t);

 private:
  bool refreshing_ = false;
  bool ready_ = false;  // pulled far enough; it begins when the finger lets go
};

}  // namespace velmora
