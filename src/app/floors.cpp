#include "app/floors.h"

#include "analytics/analytics_manager.h"
#include "app/application_manager.h"
#include "app/native_identity.h"
#include "config/market_links.h"
#include "core/utils.h"
#include "features/freecoins/ads/ads_manager.h"
#include "model/clan/clan_model.h"
#include "model/games/category_sync_manager.h"
#include "model/local_player.h"
#include "model/membership.h"
#include "net/game_link.h"
#include "net/network.h"
#include "platform/links.h"
#include "platform/phone_store.h"
#include "storage/category_table.h"
#include "storage/sign_in_store.h"
#include "ui/deep_link_manager.h"
#include "ui/web_view.h"

namespace velmora {

namespace {

template <class Row>
std::optional<std::string> valueOf(const std::optional<Row>& row, std::string Row::*column) {
  if (!row) return {};
  return (*row).*column;
}

void deleteTokenRows() {
  for (int row = 1; row < LastTableRow::userName; ++row) LastTable().DeleteDataById(row);
  for (int row : {1, 2}) ClanMembersTable().DeleteDataById(row);
}

}  // namespace

void connectFloors() {
  gameLink.playerId = [] { return LocalPlayer::GetInstance().id; };
  gameLink.chatToken = [] { return LocalPlayer::GetInstance().chatToken; };
  gameLink.clanId = [] {
    const auto& player = LocalPlayer::GetInstance();
    return player.HasClan() ? player.clan->id : int64_t{0};
  };
  gameLink.setLevel = [](int level, int maxXp) {
    auto& player = LocalPlayer::GetInstance();
    player.level = level;
    player.maxXp = maxXp;
  };
  gameLink.signedOut = [](const Json& refusal) { ApplicationManager::Instance().OnSignedOut(refusal); };
  gameLink.takeEvent = [](PushEventType type, const Json& event) {
    LocalPlayer::GetInstance().TakeEvent(type, event);
  };
  gameLink.tunedIn = &ClanModel::CatchUp;
  gameLink.advertisingId = [] { return ApplicationManager::Instance().GetAdvertisingID(); };
  gameLink.logEvent = &AnalyticsManager::LogParamedEvent;
  gameLink.lastRow = [](int row) { return valueOf(LastTable().GetDataById(row), &LastTableRow::lastGame); };
  gameLink.clanMembersRow = [](int row) {
    return valueOf(ClanMembersTable().GetDataById(row), &ClanMembersRow::paramPas);
  };
  gameLink.deleteTokenRows = &deleteTokenRows;
  gameLink.saveUserName = [](const std::string& name) {
    LastTable().SaveData({LastTableRow::userName, "username", name});
  };
  MemberShip::loadAds = [] { AdsManager::Instance().LoadAdService(); };
  if (AppConstants::useNativeDeviceId)
    MarketLinks::nativeDeviceId = [] { return NativeIdentityBridge().GetUniqueIdentifier(); };
  PhoneStore::ask = [](const std::string& path, const PhoneStore::Fields& fields, PhoneStore::Answer answered,
                       PhoneStore::Answer failed) {
    Form form;
    for (const auto& [name, value] : fields) form.add(name, value);
    Network::Post(AppConstants::baseUrl + "/phone_store/" + path, form, "PhoneStore", std::move(answered),
                  std::move(failed));
  };
  Links::showInGame = [](const std::string& address) {
    const bool own = DeepLinkManager::IsOwnSite(address);
    if (own) WebView::Open(address);
    return own;
  };
  CategoryTable::synchronize = &CategorySyncManager::CheckCategoryAfterNull;
}

}  // namespace velmora
