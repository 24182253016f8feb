#pragma once
#include "config/app_constants.h"
#include "engine/node.h"

// Now and then a match offers to invite friends, who bring coins.
namespace velmora::InvitePopup {

bool IsDue();
// Either shares the player's code at once, or leads to the page for invitations, which opens over the pages
// in `parent`.
void Show(Ref<Node> parent, bool withCode = AppConstants::inviteWithCode);

}  // namespace velmora::InvitePopup
