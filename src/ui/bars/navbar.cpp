/*
 * Shows the local player's values on both faces of the upper bar by writing each text twice.
 * UpdateNavBar redraws everything, on enabling and whenever an event asks for it, and starts the
 * heart countdown if hearts are lacking. Show switches the faces, takes the one booster guide
 * along and plays an experience animation that had to wait. Taps lead to the booster guide or to
 * the shop.
 */
#include "ui/bars/navbar.h"

#include <algorithm>

#include "config/server_flags.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "model/local_player.h"
#include "model/shop_analytics.h"
#include "net/message_pipe.h"
#include "ui/bars/navbar_events.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<Navbar> navbarType("Navbar");

namespace {

LocalPlayer& player() { return LocalPlayer::GetInstance(); }

void write(const Ref<Label>& label, const Ref<Label>& childLabel, const std::string& text) {
  label->setText(text);
  childLabel->setText(text);
}

}  // namespace

void Navbar::started() {
  MessagePipe::StartListening(PushEventType::MARKETING_EVENT, {this, &Navbar::UpdateNavBar});
  for (auto& sign : shopSigns) sign->setActive(static_cast<bool>(shopController));
}

void Navbar::enabled() {
  NavbarEvents::OnUpdateView = {this, &Navbar::UpdateNavBar};
  NavbarEvents::OnCurrentXpUpdate = {this, &Navbar::QueueIncreaseXpAnimation};
  // Changes made while the bar was disabled didn't reach it through OnUpdateView, so it draws
  // itself once here.
  UpdateNavBar();
}

void Navbar::disabled() {
  // OnCurrentXpUpdate keeps its handler: while the bar is out of sight that one merely marks the
  // animation as pending.
  NavbarEvents::OnUpdateView = nullptr;
  // If this stayed true, UpdateHearts would take the countdown for running and not start another
  // after the bar is enabled again.
  heartTimerRunning_ = false;
  boosterGuide->setActive(false);  // its countdown has ended, too
}

// A booster ends by itself, whether its guide is open or not.
void Navbar::update() {
  Booster& booster = player().booster;
  if (booster.IsActive && Utils::SecondsUntil(booster.BoosterExpireAt) < 1)
    booster.UpdateStatus(booster.BoosterExpireAt);
}

void Navbar::UpdateNavBar() {
  if (ServerFlags::heartsEnabled) UpdateHearts();
  write(coin, childCoin, std::to_string(player().coin->amount));
  write(level, childLevel, std::to_string(player().level));
  const int xp = player().currentXp, next = player().maxXp;
  write(Xp, childXp, std::to_string(xp) + "/" + std::to_string(next));
  // 30 of 120 points fill a quarter of the bar. A maximum of 0 gives an empty bar instead of a
  // division by zero.
  for (auto& bar : {progressBar, childProgressBar})
    bar->setFill(next > 0 ? static_cast<float>(xp) / static_cast<float>(next) : 0);
  UpdateBoosterStatus();
}

void Navbar::UpdateHearts() {
  const bool unlocked = player().AreHeartsUnlocked();
  hearts->setActive(unlocked);
  childHearts->setActive(unlocked);
  if (!unlocked) return;
  const int amount = player().hearts.amount;
  const bool many = amount > 999;
  write(heartsText, childHeartsText, many ? "+999" : std::to_string(amount));
  // With maxHearts at 5, 5 hearts count as complete and 4 need the countdown. It is started only
  // if none runs and the bar is in sight, so repeated redraws don't pile up routines.
  if (many || amount >= ServerFlags::maxHearts)
    ShowHeartsComplete();
  else if (!heartTimerRunning_ && node().shown())
    heartTimer_ = start(HeartTimerRoutine());  // may redraw
}

void Navbar::ShowHeartsComplete() {
  // This can be reached from inside the countdown itself, when counting the hearts redraws the
  // bar. The lowered flag then tells the routine to end.
  stop(heartTimer_);
  heartTimerRunning_ = false;
  for (auto& text : {heartsTimerStatusText, childHeartsTimerStatusText}) text->setKey("Heart_Complete");
}

// Counts down to one heart after the other until they are complete.
Routine Navbar::HeartTimerRoutine() {
  heartTimerRunning_ = true;  // first: counting the hearts may redraw the bar
  for (;;) {
    player().CalculateUserHearts();
    // ShowHeartsComplete may have run during the call above. Without this test the countdown would
    // write over the text that says the hearts are complete.
    if (!heartTimerRunning_) co_return;
    // With a heartReviveDuration of 600 and 45 waited, 600 - 45 - 1 = 554 is shown. The two lower
    // bounds keep a start time in the future from lengthening the countdown, and an overdue heart
    // from making it negative.
    const int64_t waited = std::max<int64_t>(0, Utils::Now() - player().heartsRegeneratedAt);
    write(heartsTimerStatusText, childHeartsTimerStatusText,
          Utils::FormatCountdown(std::max<int64_t>(0, ServerFlags::heartReviveDuration - waited - 1)));
    co_await seconds(1);
  }
}

void Navbar::UpdateBoosterStatus() {
  const bool boosted = player().booster.IsActive;
  for (auto& icon : {xpIcon, childXpIcon}) icon->setActive(!boosted);
  for (auto& icon : {xpBoostedIcon, childXpBoostedIcon}) icon->setActive(boosted);
}

void Navbar::Show(UpperBar wanted, int direction) {
  // The new face is stored before the comparison, so asking for the same one again changes nothing
  // and starts no second slide.
  const UpperBar before = std::exchange(shown_, wanted);
  if (wanted == before) return;
  // Set before the bar starts to leave, so it takes no taps on its way out.
  node().need<Canvas>().touchable = wanted != UpperBar::None;
  if (wanted == UpperBar::None) return UiAnimations::LeaveWithPage(node(), direction);
  const bool ofShop = wanted == UpperBar::Shop;
  face(!ofShop).setActive(false);
  face(ofShop).setActive(true);
  MoveBoosterGuide(ofShop);
  if (before == UpperBar::None) UiAnimations::ComeWithPage(node(), direction);
  // Plays what QueueIncreaseXpAnimation had to put off, and only on the main face. On the way to
  // the shop the flag stays set.
  if (xpAnimationPending_ && !ofShop) PlayXpIncrease();
}

void Navbar::MoveBoosterGuide(bool toShopFace) {
  boosterGuide->setParent(face(toShopFace));
  boosterGuide->setPosition((toShopFace ? childBoosterGuideButton : boosterGuideButton)->position());
}

void Navbar::QueueIncreaseXpAnimation() {
  xpAnimationPending_ = true;
  // Otherwise the flag waits until Show brings the main face back.
  if (node().shown() && SceneNavigator::IsAtMainScreen()) PlayXpIncrease();
}

void Navbar::PlayXpIncrease() {
  xpLevelup->Play();
  Node& badge = *xpLevelup->node().parent();
  // A pulse that was cut short may have left the badge enlarged. Ending it and starting from 1
  // lets the two loops run 1 to 1.25 and back to 1, 0.15 s each way.
  Tweens::killOn(badge);
  badge.setScale({1, 1});
  Tween::scale(badge, {1.25f, 1.25f}, 0.15f).loop(2, Loop::Yoyo);
  xpAnimationPending_ = false;
}

void Navbar::OnClick() {
  Node* tapped = Input::selected();
  // Without a running booster a tap on "Xp" goes on to the shop, like one on the coins.
  if (tapped && tapped->name == "Xp" && player().booster.IsActive) return SetupBoosterGuide();
  if (!shopController) return;
  ShopAnalytics::LogVisit("VisitShopScene", "MainSceneNav");
  OpenShop();
}

void Navbar::OpenShop() {
  if (auto* shop =
          SceneNavigator::OpenJumpedState(shopController, {.jumpKey = "MainScene", .bars = ShopBars}))
    shop->Setup(false);
}

void Navbar::SetupBoosterGuide() {
  // While the guide is open a further tap does nothing, so there is one countdown at a time.
  if (!player().booster.IsActive || boosterGuide->active()) return;
  PopupAnimations::OpenPopup(*boosterGuide);
  boosterCountdown_ = start(BoosterCountdownRoutine());
}

void Navbar::StopBoosterCoroutine() {
  // Stopped first, or the routine would go on and close the guide once more when the booster ends.
  stop(boosterCountdown_);
  PopupAnimations::ClosePopup(*boosterGuide);
}

Routine Navbar::BoosterCountdownRoutine() {
  // update() ends the booster in the model. This loop notices at its next step, up to a second
  // later, and closes the guide.
  while (player().booster.IsActive) {
    const int64_t left = Utils::SecondsUntil(player().booster.BoosterExpireAt);
    boosterGuideTimer->setText(Utils::FormatRemainingTime(left, 3));
    co_await seconds(1);
  }
  PopupAnimations::ClosePopup(*boosterGuide);
}

void Navbar::describe(Describe& t) {
  using N = Navbar;
  t.members<&N::level, &N::childLevel, &N::Xp, &N::childXp, &N::coin, &N::childCoin, &N::progressBar,
            &N::childProgressBar, &N::hearts, &N::childHearts, &N::heartsText, &N::childHeartsText,
            &N::heartsTimerStatusText, &N::childHeartsTimerStatusText, &N::xpIcon, &N::childXpIcon,
            &N::xpBoostedIcon, &N::childXpBoostedIcon, &N::xpLevelup, &N::shopSigns, &N::boosterGuide,
            &N::boosterGuideButton, &N::childBoosterGuideButton, &N::boosterGuideTimer, &N::shopHeartIconRect,
            &N::shopCoinIconRect>()
      .optional<&N::shopController>()
      .handlers<&N::OnClick, &N::StopBoosterCoroutine>();
}

}  // namespace velmora
