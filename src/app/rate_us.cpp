/*
 * Decides when to ask for a rating and leads the answer through a chain of popups.
 * ParseRateUsPopupData has to run first, as ShowRateUsPopup judges by the values that it puts into
 * AppConstants. A good opinion leads to a request for stars and on to OpenRating, a bad one to the
 * support. OpenRating, when online, stores that the player is not to be asked again; the other
 * ways out leave the question open for after the pause.
 */
#include "app/rate_us.h"

#include "analytics/analytics_manager.h"
#include "config/app_constants.h"
#include "core/json.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "features/settings/in_app_review.h"
#include "model/local_player.h"
#include "platform/device.h"
#include "platform/links.h"
#include "ui/popup_view.h"
#include "ui/support_link.h"

namespace velmora {
namespace {

const Registered<RateUsPopup> type("RateUsPopup");

constexpr const char* kRecord = "rateUsData";
constexpr int64_t kPause = int64_t{86400} * 60;  // 60 days

using Localization::GetText;

// Stores the present time along with the flag, whichever the flag is. In memory it changes the
// flag alone, so ShowRateUsPopup sets rateUsLastShown itself.
void SaveData(bool shouldShow) {
  AppConstants::rateUsShouldShow = shouldShow;
  Preferences::setText(
      kRecord, Json::object({{"shouldShow", shouldShow}, {"lastShow", Utils::UtcNowSeconds()}}).dump());
}

void LogRateUsEvent(const std::string& name, const char* feedback = nullptr) {
  const LocalPlayer& player = LocalPlayer::GetInstance();
  Form form{
      {"PlayerID", player.id}, {"PlayerLVL", player.level}, {"PlayerCurrentCoins", player.coin->amount}};
  if (feedback) form.add("FeedbackType", feedback);
  AnalyticsManager::LogParamedEvent(name, form);
}

}  // namespace

void RateUsPopup::ParseRateUsPopupData() {
  const auto record = Json::parse(Preferences::getText(kRecord));
  // When no record can be parsed, the flag is true and the last time 0, so the pause counts as
  // long over and the first check may ask at once.
  AppConstants::rateUsShouldShow = !record || (*record)["shouldShow"].toBool(true);
  AppConstants::rateUsLastShown = record ? (*record)["lastShow"].toInt64(0) : 0;
}

void RateUsPopup::ShowRateUsPopup() {
  const int64_t now = Utils::UtcNowSeconds();
  // After 59 days this still returns; at exactly 60 it goes on.
  if (!AppConstants::rateUsShouldShow || now - AppConstants::rateUsLastShown < kPause) return;
  // Stored before the popup opens, so the pause begins even if the player leaves the game without
  // an answer.
  SaveData(true);
  AppConstants::rateUsLastShown = now;
  if (AppConstants::rateUsAsksOpinion)
    askForOpinion();
  else
    askForStarsAtOnce();
}

void RateUsPopup::askForOpinion() {
  LogRateUsEvent("RateUs PopUp Shown");
  PopupView::Open({.message = GetText("RateUp_YourOpinion"),
                   .buttons = {GetText("RateUp_ItsGood"), GetText("RateUp_ItIsNotGood")},
                   .actions = {{this, &RateUsPopup::OnPositive}, {this, &RateUsPopup::OnNegative}},
                   .titleIcon = true,
                   .shine = true});
}

// The first two buttons have empty actions: both leave the record as it is, and the player is
// asked again after the pause.
void RateUsPopup::askForStarsAtOnce() {
  const std::string& code = LocalPlayer::GetInstance().invitationCode;
  PopupView::Open({.title = GetText("Your_Awesome"),
                   .message = GetText("Please_Rate_Us", {{"$$invitedCode", code}}),
                   .namesPlayer = true,
                   .buttons = {GetText("Later"), GetText("Never_Mind"), GetText("OK")},
                   .actions = {{}, {}, {this, &RateUsPopup::OpenRating}}});
}

void RateUsPopup::OnPositive() {
  LogRateUsEvent("RateUs PopUp Feedback click", "Positive");
  std::string message = GetText("RateUp_GiveUsStar");
  // The text carries a backslash and an n as two characters. Each such pair becomes two line
  // breaks with a space between them, which shows as a blank line.
  replaceAll(message, "\\n", "\n \n");
  if (auto* popup = PopupView::Open({.message = message,
                                     .buttons = {GetText("RateUp_RateIt")},
                                     .actions = {{this, &RateUsPopup::OpenRating}},
                                     .cross = true,
                                     .titleIcon = true,
                                     .shine = true}))
    popup->SetHeaderContentImage(contentSprite).SetForceClose();
}

void RateUsPopup::OnNegative() {
  LogRateUsEvent("RateUs PopUp Feedback click", "Negative");
  PopupView::Open({.message = GetText("RateUp_ImportantToUs"),
                   .buttons = {GetText("CallSupport")},
                   .actions = {{this, &RateUsPopup::OnContactSupport}},
                   .cross = true,
                   .titleIcon = true,
                   .shine = true});
}

void RateUsPopup::OnContactSupport() {
  LogRateUsEvent("RateUs PopUp negative support contact click");
  Utils::OpenSupportLink();
}

void RateUsPopup::OpenRating() {
  // Offline nothing is stored, so a tap that led nowhere doesn't count as having rated.
  if (!Device::isOnline()) return;
  if (AppConstants::market == StoreMarket::GooglePlay)
    InAppReview::GetAndLunchGoogleReview();
  else
    Links::open(AppConstants::storeLink);
  LogRateUsEvent("RateUs PopUp submit 5 star feedback click");
  // Going to rate is enough: the flag is cleared on either route, without learning whether any
  // stars were given.
  SaveData(false);
}

void RateUsPopup::describe(Describe& t) { t.members<&RateUsPopup::contentSprite>(); }

}  // namespace velmora
