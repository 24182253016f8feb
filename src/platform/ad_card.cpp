/*
 * Shows an advert over the whole screen and tells the ad behind it what happens. open() fills the
 * card and sets the countdown, update() runs it down and pays the reward at its end, and Close()
 * fades the card out and destroys it. The ad is checked before each event, since it may be gone
 * while the card is still there.
 */
#include "platform/ad_card.h"

#include <cmath>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/tween.h"

namespace velmora {

static const Registered<AdCard> type("AdCard");

namespace {
constexpr float kVideoSeconds = 15, kInterstitialSeconds = 5, kFadeSeconds = 0.35f;
}  // namespace

void AdCard::open(FullScreenAd& ad, const NativeAd& advert) {
  auto& card = SystemWindow::open<AdCard>("ad_card");
  card.ad_ = ad;
  card.advert_ = advert;
  card.rewarded_ = ad.kind == FullScreenAd::Kind::Rewarded;
  card.whole_ = card.left_ = card.rewarded_ ? kVideoSeconds : kInterstitialSeconds;
  card.picture->setTexture(advert.icon);
  card.headline->setText(advert.headline);
  card.body->setText(advert.body);
  card.callToAction->setText(advert.callToAction);
  // A rewarded card can be closed at once; an interstitial gets its button when update() reaches
  // zero.
  card.closeButton->setActive(card.rewarded_);
  card.note->node().setActive(card.rewarded_);
  card.showTime();
}

void AdCard::started() {
  if (ad_) ad_->opening();
}

void AdCard::update() {
  // Stopping at zero makes the reward come once, and closing early ends the countdown, so that it
  // never comes after closed.
  if (closing_ || left_ <= 0) return;
  left_ = std::max(0.0f, left_ - static_cast<float>(Clock::frame()));
  showTime();
  if (left_ > 0) return;
  closeButton->setActive(true);
  if (rewarded_ && ad_) ad_->earnedReward(1);
}

void AdCard::showTime() {
  countdownRing->setFill(left_ / whole_);
  countdownRing->node().setActive(left_ > 0);
  // Rounded up, so 4.2 seconds show as 5 and 0 appears just at the end.
  countdown->setText(std::to_string(static_cast<int>(std::ceil(left_))));
  if (rewarded_) note->setKey(left_ > 0 ? "Advert_Prize_Waits" : "Advert_Prize_Earned");
}

void AdCard::Follow() {
  advert_.follow();
  if (ad_) ad_->leavingApp();
}

// A second tap comes while the card fades, and isn't meant for what lies below.
void AdCard::Close() {
  if (closing_) return;
  closing_ = true;
  Tween::fade(node().need<FadeGroup>(), 0, kFadeSeconds).then({this, [](AdCard& card) {
                                                                 card.node().destroy();
                                                               }});
  // Told at once, while the card is still fading.
  if (ad_) ad_->closed();
}

void AdCard::describe(Describe& t) {
  using A = AdCard;
  t.members<&A::picture, &A::countdownRing, &A::headline, &A::body, &A::callToAction, &A::countdown, &A::note,
            &A::closeButton>()
      .handlers<&A::Follow, &A::Close>();
}

}  // namespace velmora
