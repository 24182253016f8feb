#pragma once
#include "server/world.h"

namespace velmora::server {

// How many answers in a hundred the player gets right in each category: rows of "category_id", "name" and
// "correct_percent", with the categories of whoever reads them.
Json categoriesOf(World& world, const Player& player, Edition reader);

}  // namespace velmora::server
