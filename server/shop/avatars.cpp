/*
 * Sells avatar parts for coins, lets players wear them and works out the sales on them. One
 * catalogue, read once from disk and keyed by part id, gives kinds, prices and levels, while the
 * table avatar_parts holds who owns what. Discounts are worked out for a given moment, so the list
 * of cheaper parts, the signs on the tab and the price that is charged follow the same calendar.
 */
#include "server/shop/avatars.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <stdexcept>

#include "core/files.h"
#include "server/call.h"
#include "server/chance.h"
#include "server/rewards.h"
#include "server/shop/packages.h"

// Avatars: buying their parts and putting them on.
namespace velmora::server {

namespace {

constexpr Phrase kNewPrice{"تغير السعر. راجعه قبل الشراء.",
                           "قیمت تغییر کرده است. پیش از خرید دوباره نگاه کنید.",
                           "The price has changed. Please have another look before you buy."};

// Ties a kind's names in the catalogue, in the player's data and in the forms to its field of
// Avatar. Parts point to their row and are compared by that address.
struct Kind {
  const char* list;    // in the catalogue
  const char* owned;   // in a player's data
  const char* bought;  // fields of the forms
  const char* worn;
  int Avatar::*part;
};
// Faces must stay first: kindOnSale picks among the four rows after them.
constexpr Kind kKinds[] = {{"faces", "skins", "face_ids", "face_id", &Avatar::face},
                           {"eyes", "eyes", "eye_ids", "eye_id", &Avatar::eye},
                           {"mouths", "mouths", "mouth_ids", "mouth_id", &Avatar::mouth},
                           {"hairs", "hairs", "hair_ids", "hair_id", &Avatar::hair},
                           {"specials", "specials", "special_ids", "special_id", &Avatar::special}};
constexpr int kNone = 1;  // stands for no part of a kind

struct Part {
  const Kind* kind;
  int price, level;
};

// The catalogue that clients come with.
const std::map<int64_t, Part>& catalogue() {
  // Built at the first call and then kept, so references to its parts stay valid. Ids are shared
  // by all kinds: a later entry with the same id would replace an earlier one.
  static const auto parts = [] {
    const auto json = Json::parse(Files::read(AVATAR_CATALOGUE).value_or(""));
    if (!json) throw std::runtime_error("no avatar parts in " AVATAR_CATALOGUE);
    std::map<int64_t, Part> read;
    for (const Kind& kind : kKinds)
      for (const Json& part : (*json)[kind.list].items())
        read[part["id"].toInt64()] = {&kind, part["price"].toInt(0), part["level"].toInt(0)};
    return read;
  }();
  return parts;
}

// An id of another kind is refused like an unknown one, so that eyes can't be worn as a mouth.
const Part& partOf(const Kind& kind, int64_t id) {
  const auto found = catalogue().find(id);
  if (found == catalogue().end() || found->second.kind != &kind) throw Refusal(phrases::kNoSuchPart);
  return found->second;
}

// One day in three a kind has its sale, each in its turn. Faces cost nothing anyway.
const Kind* kindOnSale(const World& world, int64_t at) {
  const int64_t day = at / kDay;
  // Counted in UTC days since 1970: day 0 is for eyes, 3 for mouths, 6 for hairs, 9 for specials,
  // and 12 for eyes again.
  return world.switches.sales && day % 3 == 0 ? &kKinds[1 + day / 3 % 4] : nullptr;
}

int percentOff(const World& world, int64_t id, const Part& part, int64_t at) {
  // Only even ids get cheaper. While their kind has its sale, a priced part 204 costs half and 206
  // a quarter less.
  if (!part.price || id % 2 || kindOnSale(world, at) != part.kind) return 0;
  return id % 4 ? 25 : 50;
}

int priceOf(const World& world, int64_t id, const Part& part) {
  // The better discount of now and of kGrace ago counts, so a sale's price holds a little longer
  // than the sale.
  const int off = std::max(percentOff(world, id, part, now()), percentOff(world, id, part, now() - kGrace));
  // Rounds down to whole coins: 30 with 25 off is 2250 / 100, so 22.
  return part.price * (100 - off) / 100;
}

bool owns(Call& call, int64_t id) {
  return !call.world.rows("SELECT part FROM avatar_parts WHERE player = ? AND part = ?", {call.me().id, id})
              .empty();
}

Json buyParts(Call& call) {
  auto& me = call.me();
  int price = 0;
  for (const Kind& kind : kKinds)
    for (const int64_t id : call.ids(kind.bought)) {
      const Part& part = partOf(kind, id);
      // This also skips a part inserted earlier in this loop, so an id that is sent twice is paid
      // once.
      if (owns(call, id)) continue;
      if (part.level > me.level) throw Refusal(phrases::kLevelTooLow);
      price += priceOf(call.world, id, part);
      call.world.run("INSERT INTO avatar_parts VALUES (?, ?)", {me.id, id});
    }
  // Without a price in the form, the default makes the two equal and the purchase goes on. A form
  // that names more than is due pays only what is due.
  if (call.form["price"].toInt(price) < price) throw Refusal(kNewPrice);  // shown before a sale ended
  pay(me, price);
  return Json::object({{"new_coin", me.coins}});
}

Json putOn(Call& call) {
  for (const Kind& kind : kKinds) {
    const int64_t id = call.id(kind.worn);
    // Free parts need no row in avatar_parts, and kNone isn't even looked up.
    if (id != kNone && partOf(kind, id).price > 0 && !owns(call, id)) throw Refusal(phrases::kNoSuchPart);
    call.me().avatar.*kind.part = static_cast<int>(id);
  }
  return {};
}

Json sale(Call& call) {
  const Kind* kind = kindOnSale(call.world, now());
  if (!kind) return Json::object();
  Json cheaper = Json::array();
  for (const auto& [id, part] : catalogue())
    if (const int off = percentOff(call.world, id, part, now()))
      cheaper.add(Json::object({{"id", id}, {"percentage", off}}));
  return Json::object({{"sales", Json::object({{"avatars", Json::object({{kind->list, cheaper}})}})}});
}

// For the signs on the shop's tab.
Json saleFlags(Call& call) {
  // Starts at 0 because packages without an end have -1.
  int64_t offersEnd = 0;
  for (const Package& one : packages(call.world)) offersEnd = std::max(offersEnd, one.endsAt);
  return Json::object({{"avatar_sales", avatarsOnSale(call.world)},
                       {"avatar_sales_start_time", now() / kDay * kDay},
                       {"last_special_offer_expires_time", offersEnd}});
}

}  // namespace

bool avatarsOnSale(const World& world) { return kindOnSale(world, now()); }

Json ownedParts(World& world, const Player& player) {
  Json lists = Json::object();
  // Every kind gets its list, even an empty one, before the loop below adds to them.
  for (const Kind& kind : kKinds) lists.set(kind.owned, Json::array());
  for (const Json& row : world.rows("SELECT part FROM avatar_parts WHERE player = ?", {player.id}))
    if (const auto part = catalogue().find(row["part"].toInt64()); part != catalogue().end())
      lists.at(part->second.kind->owned).add(row["part"]);
  return lists;
}

Avatar freeLook() {
  Avatar look;
  for (const Kind& kind : kKinds) {
    // The special part keeps the default of Avatar.
    if (kind.part == &Avatar::special) continue;
    std::vector<int> free;
    for (const auto& [id, part] : catalogue())
      if (part.kind == &kind && part.price == 0 && id > 0) free.push_back(static_cast<int>(id));
    look.*kind.part = free.at(static_cast<size_t>(chance(static_cast<int>(free.size()))));
  }
  return look;
}

std::vector<Route> avatarRoutes() {
  return {{"/avatar/buy", buyParts},
          {"/player/avatar", putOn},
          {"/store/packages", sale},
          {"/v2/payments/configs", saleFlags}};
}

}  // namespace velmora::server
