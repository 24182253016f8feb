#pragma once

// Now and then a match offers to invite friends, in games that reward it.
namespace velmora::InvitePopup {

bool IsDue();
void Show();

}  // namespace velmora::InvitePopup
