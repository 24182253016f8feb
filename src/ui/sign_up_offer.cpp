/*
 * Asks guests in a popup to finish signing up; for members it returns at once, without calling
 * `signedUp`.
 */
#include "ui/sign_up_offer.h"

#include "core/localization.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/popup_view.h"

namespace velmora {

void OfferSignUp(Action signedUp) {
  using Localization::GetText;
  if (!LocalPlayer::GetInstance().guest) return;
  // Two buttons but one action: it belongs to the first, and "Later" has none.
  PopupView::Open({.title = GetText("Error"),
                   .message = GetText("You_Should_Complete_You_Sign_Up"),
                   .buttons = {GetText("OK"), GetText("Later")},
                   .actions = {[signedUp = signedUp.pinned()] { appLink.signUp(signedUp); }},
                   .greenButtons = true});
}

}  // namespace velmora
