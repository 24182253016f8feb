/*
 * Takes a gift code from the input field, has the service send it, and shows and reports what it
 * brought. CallAPI passes both outcomes through one Waiting object: rewards go to
 * OnRewardsReceived, and a refusal becomes an error message for the player.
 */
#include "features/shop/giftcode/voucher_page.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "features/shop/giftcode/voucher_manager.h"
#include "model/shop_analytics.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

namespace {

const Registered<VoucherPage> type("VoucherPage");

void LogGiftCodeUsed(const GiftRewards& rewards, const std::string& code) {
  // Indexed by the enum's value, so the order must be that of GiftRewardType: AVATAR is 0, COIN 1
  // and UNLIMITED_GAMES 2.
  constexpr const char* kNames[] = {"AVATAR", "COIN", "UNLIMITED_GAMES"};
  // One event for each reward: a code that brings coins and an avatar part is logged twice, with
  // the same code.
  for (const auto& [type, amount] : rewards) {
    Form parameters = ShopAnalytics::Customer();
    parameters.add("GiftCode", code).add("GiftRewards", kNames[static_cast<int>(type)]);
    // For unlimited games the amount is a moment in time, which would spoil a sum of amounts.
    if (type != GiftRewardType::UNLIMITED_GAMES) parameters.add("GiftAmount", amount);
    AnalyticsManager::LogParamedEvent("GiftCodeUsed", parameters);
  }
}

}  // namespace

void VoucherPage::Open(Ref<Node> parent, const std::string& code) {
  auto* page =
      SceneNavigator::OpenClonedState<VoucherPage>(SceneFile::shared("gift_code"), parent, {.bars = NoBars});
  if (!page) page = Stage::get().find<VoucherPage>();  // open already: the next friend's link
  if (page) page->Setup(code);
}

void VoucherPage::Setup(const std::string& code) {
  if (Localization::currentLanguage == Language::Ar) voucherGiftImage->setPicture("giftsArabVersion");
  _codeField->setText(code);
}

void VoucherPage::CallAPI() {
  // Only an empty field is stopped here; the server judges the rest, spaces included.
  if (_codeField->text().empty()) return tell("Error", Localization::GetText("Fill_All_Field"));
  const Waiting wait(*this);
  GiftVoucherService::SendVoucher(
      _codeField->text(), wait.then(&VoucherPage::OnRewardsReceived),
      wait.then([](const Json& reply) { tell("Error", LinkPopup::MessageOf(reply)); }));
}

void VoucherPage::OnRewardsReceived(const GiftRewards& rewards) {
  // Returns once the first popup is open, so the rewards are logged without waiting for the player
  // to close them.
  VoucherManager::ManageVouchers(rewards);
  LogGiftCodeUsed(rewards, _codeField->text());
}

void VoucherPage::describe(Describe& t) {
  t.members<&VoucherPage::_codeField, &VoucherPage::voucherGiftImage>().handlers<&VoucherPage::CallAPI>();
}

}  // namespace velmora
