/*
 * Sets the arrow's image blinking once its component starts; arrowImage must be filled by then, as
 * it is dereferenced unchecked.
 */
#include "features/match/turn_arrow.h"

#include "engine/describe.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<UserTurnGameAnimation> type("UserTurnGameAnimation");

void UserTurnGameAnimation::started() { UiAnimations::BlinkImage(*arrowImage); }

void UserTurnGameAnimation::describe(Describe& t) { t.members<&UserTurnGameAnimation::arrowImage>(); }

}  // namespace velmora
