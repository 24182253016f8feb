#pragma once

namespace velmora::InAppReview {

// Lets the player rate the game in the store's own window, without leaving the game.
void GetAndLunchGoogleReview();

}  // namespace velmora::InAppReview
