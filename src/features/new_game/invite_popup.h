#pragma once
#include "engine/node.h"

// Now and then a match offers to invite friends, in games that reward it.
namespace velmora::InvitePopup {

bool IsDue();
void Show(Ref<Node> popup, Ref<Node> parent);  // a copy of that template

}  // namespace velmora::InvitePopup
