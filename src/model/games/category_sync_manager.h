#pragma once
#include "core/json.h"

// Brings the category table in line with the categories that the server has for the player's country.
namespace velmora::CategorySyncManager {

// Asks the server and waits for the answer. When none comes the table stays as it is.
void CheckCategoryAfterNull();
// Categories that the list leaves out are switched off; an empty list changes nothing.
void OnCategoriesReceived(const Json& reply);

}  // namespace velmora::CategorySyncManager
