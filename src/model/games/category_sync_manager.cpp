/*
 * Merges the server's categories into the category table. The waiting and the background request
 * both end in the same merge, which sorts the stored rows into those the server sent and those it
 * left out, and saves the changes together.
 */
#include "model/games/category_sync_manager.h"

#include <map>

#include "config/request_names.h"
#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "model/until_reply.h"
#include "net/network.h"
#include "storage/category_table.h"

namespace velmora::CategorySyncManager {

void CheckCategoryAfterNull() {
  // Static, so that the repeated asking is still held after this function has returned.
  static Asking asking;
  Network::SynchronizedPost(
      AppConstants::baseUrl + ServerPaths::questionCategoryGetByCountry, {}, RequestNames::categorySync,
      &OnCategoriesReceived,
      [] { asking = untilReply([](const Reply& again) { SyncCategoriesWithRemote({}, again); }); });
}

void SyncCategoriesWithRemote(Reply onSuccess, Reply onFailure) {
  request(ServerPaths::questionCategoryGetByCountry, {}, RequestNames::categorySync, std::move(onSuccess),
          std::move(onFailure), &OnCategoriesReceived);
}

void OnCategoriesReceived(const Json& reply) {
  if (reply["categories"].empty()) return;
  CategoryTable table;
  std::map<int, CategoryModel> stored;
  for (auto& category : table.GetAllData(false)) stored[category.id] = std::move(category);

  int priority = static_cast<int>(stored.size()) + 1;
  std::vector<CategoryModel> changed;
  for (const auto& sent : reply["categories"].items()) {
    if (sent["id"].empty() || sent["title"].empty()) continue;
    int id = sent["id"].toInt();
    // Taken out of the map, so that what remains after the loop is what the server didn't send.
    auto known = stored.extract(id);
    auto picture = sent["icon_url"].toText("");
    // A known category sent without a picture keeps its stored one.
    if (picture.empty() && known) picture = known.mapped().imgUrl;
    if (picture.empty()) continue;  // a new one can't be offered without
    // A missing or unfamiliar status counts as active; only this exact word switches a category
    // off.
    bool active = sent["status"].toText("") != "DEACTIVE";
    changed.push_back({id, sent["title"].toText(), priority, true, active, picture});
    AssetUpdateManager::Instance().PrefetchImages({picture});
  }
  for (auto& [id, left] : stored) {
    left.priority = priority;
    left.isActive = false;
    changed.push_back(std::move(left));
  }
  table.SaveData(changed);
}

}  // namespace velmora::CategorySyncManager
