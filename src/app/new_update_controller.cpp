/*
 * Turns two flags of a server reply into either a popup that can be declined or one that keeps
 * coming back. Both popups try again through later() while PopupView::Open yields nothing, so
 * neither is lost behind another one. Callers wait on hasNewUpdate_: the optional popup clears it
 * on each way out, the forced one leaves it set.
 */
#include "app/new_update_controller.h"

#include "config/market_links.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "platform/links.h"
#include "ui/popup_view.h"

namespace velmora {

using Localization::GetText;

static const Registered<NewUpdateController> type("NewUpdateController");

static constexpr float kPause = 0.5f;  // seconds, before it asks again

// A reply without new_update changes nothing, and force_update is looked at only when new_update
// is true.
void NewUpdateController::Setup(const Json& reply) {
  if (!reply["new_update"].toBool(false)) return;
  hasNewUpdate_ = true;
  if (reply["force_update"].toBool(false))
    ShowForceUpdatePopup();
  else
    ShowNewUpdatePopup();
}

void NewUpdateController::ShowNewUpdatePopup() {
  const Action goOn{this, &NewUpdateController::ClearNewUpdate};
  const Action download{this, [](NewUpdateController& update) {
                          update.ClearNewUpdate();
                          Links::openOutside(MarketLinks::ShareLink);
                        }};
  if (!PopupView::Open({.title = GetText("New_Version"),
                        .message = GetText("Theres_New_Version"),
                        .buttons = {GetText("Not_Now"), GetText("Download")},
                        .actions = {goOn, download},
                        .dismissed = goOn,
                        .greenButtons = true}))
    later(kPause, {this, &NewUpdateController::ShowNewUpdatePopup});  // another one is open
}

void NewUpdateController::ShowForceUpdatePopup() {
  const Action openStore{this, &NewUpdateController::OpenStore};
  if (!PopupView::Open({.title = GetText("New_Version"),
                        .message = GetText("Please_Download_New_Versoin"),
                        .buttons = {GetText("Download")},
                        .actions = {openStore},
                        .dismissed = openStore}))
    later(kPause, {this, &NewUpdateController::ShowForceUpdatePopup});
}

// Who comes back from the store without the new version must find the way there again.
void NewUpdateController::OpenStore() {
  Links::openOutside(MarketLinks::ShareLink);
  // hasNewUpdate_ is still true here, so whoever waits for it goes no further, and half a second
  // later the popup is back.
  later(kPause, {this, &NewUpdateController::ShowForceUpdatePopup});
}

}  // namespace velmora
