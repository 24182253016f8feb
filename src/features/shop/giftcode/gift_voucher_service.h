#pragma once
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/action.h"

namespace velmora {

enum class GiftRewardType { AVATAR, COIN, UNLIMITED_GAMES };

struct GiftReward {
  GiftRewardType type{};
  int64_t amount = 0;  // the avatar part's id, the coins, or the end in Unix seconds
};
using GiftRewards = std::vector<GiftReward>;

namespace GiftVoucherService {

// Only the server judges codes: they go to it as they were typed. What a code brings is the player's before
// `onSuccess` hears of it, also when nobody listens any more.
void SendVoucher(const std::string& code, Callback<const GiftRewards&> onSuccess,
                 Callback<const Json&> onFailure);

}  // namespace GiftVoucherService
}  // namespace velmora
