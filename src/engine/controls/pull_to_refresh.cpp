/*
 * Watches how far a scroll view is pulled and raises refresh when the touch ends at distance or
 * beyond; refreshing_ then holds off another until EndRefreshing.
 */
#include "engine/controls/pull_to_refresh.h"

#include <algorithm>

#include "core/clock.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<PullToRefresh> pullType("PullToRefresh");

void PullToRefresh::enabled() {
  refreshing_ = ready_ = false;
  sign->setActive(false);
}

void PullToRefresh::EndRefreshing() {
  refreshing_ = false;
  if (sign) sign->setActive(false);
}

void PullToRefresh::lateUpdate() {
  if (refreshing_) {
    sign->setTurn(sign->turn() - 300 * static_cast<float>(Clock::frame()));
    return;
  }
  const float pull = view->pulled();
  sign->setActive(pull > 10);
  sign->setTurn(-pull);
  sign->setY(-std::min(pull, distance));
  // Judged anew while touched, so pushing back calls it off.
  if (Input::touching()) {
    ready_ = pull >= distance;
  } else if (std::exchange(ready_, false)) {
    // Set first, so that a handler may call EndRefreshing at once.
    refreshing_ = true;
    refresh();
  }
}

void PullToRefresh::describe(Describe& t) {
  using P = PullToRefresh;
  t.members<&P::view, &P::sign, &P::distance>().events<&P::refresh>();
}

}  // namespace velmora
