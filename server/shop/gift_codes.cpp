/*
 * Turns a typed code into coins, unlimited games and avatar parts. The code is looked up in a
 * fixed list, its use is written down for the player, and only then are the goods given. The total
 * of coins is added to the answer last, from the player as they are then.
 */
#include "server/shop/gift_codes.h"

#include <algorithm>

#include "core/text/text.h"
#include "server/call.h"
#include "server/repetition.h"

namespace velmora::server {

namespace {

constexpr Phrase kUsed{"لقد استخدمت هذا الرمز من قبل.",
                       "قبلا از این کد استفاده کرده‌اید.",
                       "You've already used this code."};

const GiftCode& find(const std::string& typed) {
  const std::string code = lowerCase(trimmed(typed));
  const auto found =
      std::ranges::find_if(giftCodes(), [&](const GiftCode& gift) { return lowerCase(gift.code) == code; });
  if (found == giftCodes().end()) throw Refusal(phrases::kWrongCode);
  return *found;
}

Json unpack(Call& call) {
  const GiftCode& gift = find(call.text("code"));
  auto& me = call.me();
  // No new row means that this player has used the code. The listed spelling is stored, not the
  // typed one, so "welcome" and "WELCOME" count as the same.
  if (!call.world.run("INSERT OR IGNORE INTO gift_codes VALUES (?, ?)", {me.id, gift.code}))
    throw Refusal(kUsed);
  give(me, gift.goods);
  Json told = Json::object(), parts = Json::array();
  if (gift.goods.coins) told.set("added_coin", gift.goods.coins);
  if (gift.goods.unlimitedSeconds) told.set("unlimited_games_until", me.unlimitedUntil);
  for (const int64_t part : gift.avatarParts) {
    // A part that the player already owns is passed over here, but still told to the client.
    call.world.run("INSERT OR IGNORE INTO avatar_parts VALUES (?, ?)", {me.id, part});
    parts.add(part);
  }
  return told.set("avatars", parts);
}

Json useGiftCode(Call& call) { return once(call, tap(call), unpack).set("new_coin", call.me().coins); }

}  // namespace

const std::vector<GiftCode>& giftCodes() {
  static const std::vector<GiftCode> all{
      {.code = "WELCOME", .brings = "100 coins", .goods = {.coins = 100}, .avatarParts = {}},
      {.code = "FRIENDS",
       .brings = "250 coins, a day of unlimited games, glasses and a cap",
       .goods = {.coins = 250, .unlimitedSeconds = kDay},
       .avatarParts = {204, 206}}};
  return all;
}

std::vector<Route> giftRoutes() { return {{"/store/gift/use", useGiftCode}}; }

}  // namespace velmora::server
