#pragma once
#include "model/request.h"

// Brings the category table in line with the categories that the server has for the player's country.
namespace velmora::CategorySyncManager {

// Asks the server and waits for the answer. When none comes the table stays as it is, and is asked for in the
// background until the server has replied.
void CheckCategoryAfterNull();
void SyncCategoriesWithRemote(Reply onSuccess, Reply onFailure);  // without waiting
// Categories that the list leaves out are switched off; an empty list changes nothing.
void OnCategoriesReceived(const Json& reply);

}  // namespace velmora::CategorySyncManager
