#pragma once
#include "net/form.h"

// What the game reports about the shop, from wherever it is opened.
namespace velmora::ShopAnalytics {

Form Customer();  // the player, and the coins they have
// "VisitShopScene" or "VisitAvatarScene", and the place from which a tap has led there.
void LogVisit(const char* event, const char* clickFrom);

}  // namespace velmora::ShopAnalytics
