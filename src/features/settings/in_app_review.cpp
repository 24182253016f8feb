/*
 * Requests a review flow from the store, then launches it. The loading screen goes up first and
 * comes down in finish, after the launch or after an error at either step.
 */
#include "features/settings/in_app_review.h"

#include "core/localization.h"
#include "platform/review.h"
#include "ui/loading.h"
#include "ui/popup_view.h"

namespace velmora {
namespace {

void finish(const std::string& error) {
  Loading::SetActive(false);
  if (!error.empty()) tell("Error", Localization::GetText("Prandel_Init_Error_Unknown"));
}

void launch(const std::string& error) {
  if (!error.empty()) return finish(error);
  ReviewService::launch(&finish);
}

}  // namespace

void InAppReview::GetAndLunchGoogleReview() {
  Loading::SetActive(true);
  ReviewService::request(&launch);
}

}  // namespace velmora
