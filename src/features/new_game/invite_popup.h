#pragma once

// Now and then a match offers to invite friends, who bring coins.
namespace velmora::InvitePopup {

bool IsDue();
void Show();

}  // namespace velmora::InvitePopup
