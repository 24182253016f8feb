#pragma once
#include <memory>
#include <string>
#include <vector>

#include "content/catalogues.h"
#include "model/avatar_model.h"
#include "model/request.h"

namespace velmora {

// One of the parts that the player has chosen in the shop: the kind's title ("Face", "Eye", "Mouth", "Hair",
// "Special") and the catalogue's entry. Hair and special things may have negative ids there; worn ones never
// do.
struct PickedPart {
  std::string title;
  std::shared_ptr<AvatarComponentModel> entry;
};
using PickedParts = std::vector<PickedPart>;

// Buys what isn't owned yet and puts everything on. When only the second step fails, the parts are owned all
// the same. For the signed-in player, like the next one.
void RequestBuyAvatar(const PickedParts& parts, Reply onSuccess, Reply onFailure);
void RequestChangeAvatar(const PickedParts& parts, Reply onSuccess, Reply onFailure);
void ApplyChangedParts(const PickedParts& parts, AvatarModel& avatar);

bool IsWorn(const PickedPart& part, const AvatarModel& avatar);
int DiscountedPrice(const AvatarComponentModel& entry);  // in coins
int TotalPrice(const PickedParts& parts);

}  // namespace velmora
