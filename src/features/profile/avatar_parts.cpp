/*
 * Turns the parts picked in the shop into requests that buy them and put them on, and works out
 * their prices. Buying leads on to wearing: once the server has sold the parts, the coins and the
 * catalogue are updated and RequestChangeAvatar follows. The table of kinds links each title with
 * its form fields and its member of AvatarModel.
 */
#include "features/profile/avatar_parts.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "model/local_player.h"

namespace velmora {

namespace {

struct Kind {
  std::string_view title;
  std::string stem;  // of the form's fields
  int AvatarModel::*worn;
  bool maybeNegative;

  // A catalogue id of -104 for hair is worn as 104.
  int idOf(const AvatarComponentModel& entry) const { return maybeNegative ? std::abs(entry.id) : entry.id; }
};

const Kind kKinds[] = {{"Face", "face", &AvatarModel::face, false},
                       {"Eye", "eye", &AvatarModel::eye, false},
                       {"Hair", "hair", &AvatarModel::hair, true},
                       {"Mouth", "mouth", &AvatarModel::mouth, false},
                       {"Special", "special", &AvatarModel::special, true}};

// The result is used unchecked, so the title must be one of the five in the table.
const Kind& kindOf(const PickedPart& part) { return *std::ranges::find(kKinds, part.title, &Kind::title); }

}  // namespace

void RequestBuyAvatar(const PickedParts& parts, Reply onSuccess, Reply onFailure) {
  Form form;
  std::vector<int> ids;
  for (const PickedPart& part : parts) {
    ids.push_back(part.entry->id);
    // Ids to buy keep the catalogue's sign, such as hair_ids = "[-104]".
    if (!part.entry->isPurchased)
      form.add(kindOf(part).stem + "_ids", "[" + std::to_string(part.entry->id) + "]");
  }
  // Everything is owned already, so there is nothing to pay for.
  if (form.fields().empty()) return RequestChangeAvatar(parts, onSuccess, onFailure);
  form.add("price", TotalPrice(parts));  // as it was shown, which may be that of a sale that is over

  // The reply comes after this function has returned, so the lambda holds copies.
  const auto bought = [parts, ids, onSuccess = onSuccess.pinned(),
                       onFailure = onFailure.pinned()](const Json& reply) {
    auto& coin = *LocalPlayer::GetInstance().coin;
    coin.ReceiveServerAmount(reply["data"]["new_coin"].toInt(coin.amount));
    AssetUpdateManager::Instance().SetAvatarPurchase(ids);
    RequestChangeAvatar(parts, onSuccess, onFailure);
  };
  request(ServerPaths::avatarBuy, form, "BuyAvatar", bought, onFailure);
}

void RequestChangeAvatar(const PickedParts& parts, Reply onSuccess, Reply onFailure) {
  // Held until the reply, which then changes the model that was current when the request was made.
  const std::shared_ptr<AvatarModel> avatar = LocalPlayer::GetInstance().avatar;
  Form form;
  const auto add = [&](const Kind& kind, int id) {
    const std::string field = kind.stem + "_id";
    // The first value for a field stays. That is why the picks are added before the worn parts,
    // which fill only the gaps. A kind should be picked once at most: here the first would win, in
    // ApplyChangedParts the last.
    if (form[field].empty()) form.add(field, kind.maybeNegative ? std::abs(id) : id);
  };
  for (const PickedPart& part : parts) add(kindOf(part), part.entry->id);
  for (const Kind& kind : kKinds) add(kind, (*avatar).*kind.worn);  // the server wants all five
  request(ServerPaths::playerAvatar, form, "SetAvatar", onSuccess, onFailure,
          [avatar, parts](const Json&) { ApplyChangedParts(parts, *avatar); });
}

void ApplyChangedParts(const PickedParts& parts, AvatarModel& avatar) {
  for (const PickedPart& part : parts) {
    const Kind& kind = kindOf(part);
    avatar.*kind.worn = kind.idOf(*part.entry);
  }
}

bool IsWorn(const PickedPart& part, const AvatarModel& avatar) {
  const Kind& kind = kindOf(part);
  // Compared in the worn form, or a part with a negative id would never count as worn.
  return avatar.*kind.worn == kind.idOf(*part.entry);
}

int DiscountedPrice(const AvatarComponentModel& entry) {
  const float kept = 100 - static_cast<float>(entry.percentage);
  // Rounded down for each part before summing: 50 coins with 25 percent off cost 37, and two such
  // parts 74, not 75.
  return static_cast<int>(std::floor(kept * static_cast<float>(entry.price) / 100));
}

int TotalPrice(const PickedParts& parts) {
  int total = 0;
  for (const PickedPart& part : parts) total += DiscountedPrice(*part.entry);
  return total;
}

}  // namespace velmora
