/*
 * Fills the shop page with shelves of packages and takes the player through buying one. Opening
 * the page or finishing a purchase loads a fresh model, and its arrival rebuilds the shelves from
 * nothing. A purchase goes to the store manager, and success leads through a message back to a
 * refresh, since the offers may have changed. The end of the earliest offer is kept from each
 * build, so that the frame update can reload when it passes. A tab beside the shelves shows
 * avatars, with a tag for sales not yet looked at.
 */
#include "features/shop/shop_controller.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "features/shop/payment/store_manager.h"
#include "model/local_player.h"
#include "model/shop_analytics.h"
#include "ui/bars/navbar_events.h"
#include "ui/cells/rounded_card.h"
#include "ui/hierarchy_utils.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ShopController> type("ShopController");
const Pages::Registered<ShopController> page(Page::Shop, "shop", [](auto& shop) { shop.Setup(false); });

using Localization::GetText;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// `then` doesn't wait when another popup keeps the message away.
void show(const IAPVerificationResult& result, const Action& then) {
  // What follows hangs on the button and on dismissal alike, so the shop goes on however the
  // message is left.
  if (!PopupView::Open({.title = result.title,
                        .message = result.message,
                        .buttons = {GetText("OK")},
                        .actions = {then},
                        .dismissed = then}))
    then();
}

}  // namespace

// The flag is only kept here. The avatar tab opens at the end of the first build, once the shelves
// have arrived.
void ShopController::Setup(bool openAvatarTab) {
  openAvatarTab_ = openAvatarTab;
  tabButton->SetOnTabClick({this, [](ShopController& shop) { SceneNavigator::ChangeBars(shop, ShopBars); }});
  avatarTab->SetOnTabClick({this, &ShopController::OnAvatarTabClicked});
  UpdateAvatarSaleTag(false);
  Loading::SetActive(true);
  load();
}

// After a purchase, which has changed what can be bought. The sign comes only if it takes long: coins may
// fly.
void ShopController::refresh() {
  Loading::SetActive(true, 0.9f, true);
  load();
}

// Nothing can be tapped meanwhile: an earlier purchase may be arriving.
void ShopController::load() {
  // Without an end time the frame update does nothing, so an ended offer starts one reload and not
  // another in each frame until the reply is there.
  offerEnds_ = 0;
  AnalyticsManager::LogMilestone("VisitShopScene");
  // The model hands out shared pointers to itself while it loads, so it has to be owned by one.
  // The callback holds it too, because the shelves are built from it.
  const auto model = std::make_shared<ShopModel>();
  model->SetupShopPackages({this, [model](ShopController& shop) {
                              Loading::SetActive(false);
                              shop.BuildShop(*model);
                            }});
}

void ShopController::BuildShop(const ShopModel& model) {
  HierarchyUtils::DestroyChildren(*scrollViewContent);
  int shelves = 0;
  // Only shelves that are shown count, so the ground alternates without a gap. With coins, hearts
  // and boosters while hearts are locked, coins are the first and get the ground, and boosters are
  // the second and get none.
  for (const auto& group : model.packageGroups)
    if (!group.IsHeartGroup() || me().AreHeartsUnlocked()) CreatePackageGroup(group, ++shelves % 2 == 1);
  noPackages->setActive(!shelves);
  // Finds the earliest end still ahead: of 300 and 500 at time 100 it keeps 300. Ends that have
  // passed are left out, or the update would reload again and again for the same package.
  for (const auto& group : model.packageGroups)
    for (const auto& package : group.packages)
      if (Utils::SecondsUntil(package.endTimeTs) > 0 && (!offerEnds_ || package.endTimeTs < offerEnds_))
        offerEnds_ = package.endTimeTs;
  // The flag is cleared after the click, because the click's handler reads it to log whether the
  // visit came from the profile. Later rebuilds then leave the player on the tab that is open.
  if (openAvatarTab_) {
    avatarTab->OnPointerClick();
    openAvatarTab_ = false;
  }
  UpdateShopAssetsDownloadIntervalTimer();
}

// What comes after an offer that has ended takes its place, but not while the player buys something.
void ShopController::update() {
  // Waits until the end lies in the past; at exactly 0 seconds left nothing happens yet.
  if (!offerEnds_ || Utils::SecondsUntil(offerEnds_) >= 0) return;
  if (scrollViewContent->shown() && SceneNavigator::IsOnTop(*this) && !Loading::IsActive()) refresh();
}

// Copies a shelf template into the scroll view and fills its grid with one card for each package.
// Special offers take both the shelf and the card from their own templates. Each card gets this
// shop along with its package.
void ShopController::CreatePackageGroup(const ShopPackageGroup& group, bool hasGround) {
  const bool offers = group.groupType == "special_offers";
  Node& shelf = HierarchyUtils::Duplicate(offers ? *fixedColumnPackageGroup : *packageGroupTemplate,
                                          *scrollViewContent);
  shelf.need<Image>().setOn(hasGround);
  shelf.inChildren<Label>()->setText(group.title);
  Node& grid = *shelf.child("GridLayout");
  Node& card = (offers ? specialOfferPackage : packageCardTemplate)->node();
  HierarchyUtils::FillList<PackageCard>(
      grid, card, group.packages,
      [this](PackageCard& shown, const ShopPackageRow& package) { shown.Setup(package, *this); });
}

// Pictures that the server may have changed are downloaded again every ten minutes.
void ShopController::UpdateShopAssetsDownloadIntervalTimer() {
  // Works over two builds, as it runs after the cards are made. With a start at 1000, a build at
  // 1601 clears the flag, which stays cleared while the next build makes its cards; the end of
  // that build sets it and starts a new interval.
  constexpr int64_t kInterval = 600;
  const int64_t now = Utils::UtcNowSeconds();
  if (!std::exchange(picturesAreFresh, true)) assetsIntervalStart_ = now;
  if (now - assetsIntervalStart_ > kInterval) picturesAreFresh = false;
}

// ---- Buying

void ShopController::Purchase(const ShopPackageRow& package, RoundedCardScript* card) {
  package.IsForCoins() ? PurchaseByCoin(package) : PurchaseByMoney(package, card);
}

// Nothing is sent before the player agrees to the price.
void ShopController::PurchaseByCoin(const ShopPackageRow& package) {
  const int price = static_cast<int>(package.discountedPrice);
  // The bar is updated at once, since the coins are already spent, while the shelves wait until
  // the message is left.
  auto bought = [](ShopController& shop, const PurchaseByCoinResults& result) {
    AnalyticsManager::LogMilestone("BuyBooster");
    NavbarEvents::OnUpdateView();
    show(result, {&shop, &ShopController::refresh});
  };
  auto buy = [package, price, bought](ShopController& shop) {
    // Checked when the player agrees, not when the question opens, so it is the balance of that
    // moment that counts.
    if (price > me().coin->amount) return tell("Error", GetText("Code_691"));
    const Waiting wait(shop);
    StoreManager::Instance().PurchaseItemByCoin(
        package, wait.then(bought), wait.then([](const std::string& why) { tell("Purchase", why); }));
  };
  ask("Purchase", GetText("spend_coin", {{"$$amount", std::to_string(price)}}), {this, buy});
}

// The card is where the flying icons start, and may be null. The click is logged before the store
// is asked, so purchases that are given up count as clicks too.
void ShopController::PurchaseByMoney(const ShopPackageRow& package, RoundedCardScript* card) {
  AnalyticsManager::LogParamedEvent("PackageClick", ShopAnalytics::Customer()
                                                        .add("Price", AmountText(package.discountedPrice))
                                                        .add("PackageType", package.type)
                                                        .add("PackageID", package.id)
                                                        .add("Amount", package.title)
                                                        .add("CoinStock", me().coin->amount));
  const Ref<Node> from = card ? &card->node() : nullptr;
  auto bought = [package, from](ShopController& shop, const IAPVerificationResult& result) {
    // The icons have to start before the refresh, which ends in destroying the cards they start
    // from.
    show(result, {&shop, [package, from](ShopController& shop) {
                    shop.SetupItemAddedAnimation(package, from);
                    shop.refresh();
                  }});
  };
  const Waiting wait(*this);
  StoreManager::Instance().LaunchPurchaseFlow(
      package, wait.then(bought), wait.then([](const std::string& why) { tell("Purchase", why); }));
}

// Coins and hearts fly from their card to the upper bar, which counts them when the last one is there.
void ShopController::SetupItemAddedAnimation(const ShopPackageRow& package, const Ref<Node>& card) {
  // Lower case and the beginning of the word let \"COIN\" of the local catalogue and longer forms
  // such as \"coins\" match alike. Other types, such as boosters, have no icon to fly and update
  // the bar at once.
  const std::string kind = lowerCase(package.type);
  const bool coins = kind.starts_with("coin");
  const auto* bar = Stage::get().find<Navbar>();
  if (!card || !bar || (!coins && !kind.starts_with("heart"))) return NavbarEvents::OnUpdateView();
  constexpr int kIcons = 10;
  constexpr float kFlight = 0.5f;
  Node& target = coins ? *bar->shopCoinIconRect : *bar->shopHeartIconRect;
  for (int i = 0; i < kIcons; ++i) {
    Node& icon = card->add("itemImage");
    icon.setSize(target.size());
    icon.add<Image>().setPicture(coins ? "Images/currency/bankCoin" : "Images/currency/heartIcon");
    // The icon gets its place at the card but then belongs to the bar, so that it outlives the
    // card when the shelves are rebuilt.
    icon.setParent(bar->node(), true);
    Tween flight = Tween::moveWorld(icon, target.worldPosition(), kFlight);
    // Icons leave one after another, 1/11 s apart. The tenth starts after 9/11 s, about 0.82 s,
    // and arrives at about 1.32 s; only then is the bar updated.
    flight.ease(Ease::OutCirc).delay(static_cast<float>(i) / 11).then({&icon, [i](Node& arrived) {
                                                                         arrived.destroy();
                                                                         if (i == kIcons - 1)
                                                                           NavbarEvents::OnUpdateView();
                                                                       }});
    UiAnimations::EndsAnyway(flight);
  }
}

// ---- The tab of avatars

void ShopController::OnAvatarTabClicked() {
  SceneNavigator::ChangeBars(*this, {.tab = MainTab::Shop});
  ShopAnalytics::LogVisit("VisitAvatarScene", openAvatarTab_ ? "ProfileScene" : "ShopScene");
  UpdateAvatarSaleTag(true);
}

// Tells of a sale that the player hasn't looked at yet.
void ShopController::UpdateAvatarSaleTag(bool seen) {
  constexpr auto kLastSeen = "lastAvatarTabSeen";
  const int64_t now = Utils::Now(), begin = me().avatarSalesStartTime;
  if (seen) Preferences::setInt(kLastSeen, now);
  // Shown while a sale has begun and the last look was before its beginning. With a sale from 1000
  // and the time 1500, a last look at 900 shows the tag. Looking stores 1500 first, which hides it
  // until a sale with a later beginning starts.
  avatarSaleTag->setActive(me().avatarSales && begin <= now && Preferences::getInt(kLastSeen) < begin);
}

// Goes back to the tab of shelves when the page is left, so that the avatars don't stay selected.
void ShopController::disabled() { tabButton->OnPointerClick(); }

void ShopController::describe(Describe& t) {
  using S = ShopController;
  t.members<&S::tabButton, &S::avatarTab, &S::avatarSaleTag, &S::scrollViewContent, &S::noPackages,
            &S::packageGroupTemplate, &S::fixedColumnPackageGroup, &S::packageCardTemplate,
            &S::specialOfferPackage>();
}

}  // namespace velmora
