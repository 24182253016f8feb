#include "server/shop/lucky_wheel.h"

#include <algorithm>
#include <numeric>

#include "core/cipher/cipher_error.h"
#include "server/call.h"
#include "server/chance.h"
#include "server/client_config.h"
#include "server/repetition.h"
#include "server/shop/packages.h"

// The lucky wheel: one turn a day for free, and after it some for watching videos.
namespace velmora::server {

namespace {

constexpr int kEarly = 6;  // clients offer the free turn so many seconds before its time
constexpr int kVideoTurns = 3;

constexpr Phrase kNotYet{"لا توجد لفة متاحة الآن. عد لاحقا.",
                         "الان نوبت چرخش شما نیست. بعدا دوباره سر بزنید.",
                         "There's no spin for you right now. Please come back later."};
constexpr Phrase kNoVideo{"لم نتمكن من تأكيد مشاهدة الفيديو. حاول مرة أخرى.",
                          "تماشای ویدیو تأیید نشد. دوباره تلاش کنید.",
                          "We couldn't confirm the video. Please try again."};
constexpr Phrase kBooster{"معزز الخبرة", "بوستر تجربه", "XP booster"};

struct Prize {
  const char* type;
  Words text;
  Goods goods;
  int chances;  // of a hundred
};

Words same(int number) {
  const std::string digits = std::to_string(number);
  return {digits, digits, digits};
}

// By their places on the wheel. Clients read the amounts of coins and hearts from the text.
const std::vector<Prize>& prizes() {
  const Words kHour{"ساعة واحدة", "1 ساعت", "1 hour"};
  static const std::vector<Prize> all{
      {"coin", same(50), {.coins = 50}, 22},
      {"heart", same(1), {.hearts = 1}, 14},
      {"booster", kHour, {.booster = 1, .boosterPower = 2, .boosterSeconds = 3600}, 8},
      {"coin", same(20), {.coins = 20}, 24},
      {"coin", same(100), {.coins = 100}, 14},
      {"heart", same(3), {.hearts = 3}, 8},
      {"unlimited_game", kHour, {.unlimitedSeconds = 3600}, 7},
      {"coin", same(300), {.coins = 300}, 3},
  };
  return all;
}

Json view(size_t place, Edition edition) {
  const auto& [type, text, goods, chances] = prizes()[place];
  auto told = Json::object({{"id", static_cast<int>(place)},
                            {"type", type},
                            {"description", text.in(edition)},
                            {"value", std::max({goods.coins, goods.hearts, 1})}});
  if (goods.booster) told.set("booster_power", goods.boosterPower);
  return told;
}

Json stateOf(const Player& player) {
  const bool video = player.videoSeen || player.videoTurns < kVideoTurns;
  return Json::object({{"next_free_lucky_spin", player.nextTurnAt},
                       {"free_lucky_spin", true},
                       {"paid_lucky_spin", Json::object({{"available", video}})}});
}

// Whoever can't see hearts yet wins something else.
size_t draw(const World& world, const Player& player) {
  if (world.switches.wheelPrize >= 0) return static_cast<size_t>(world.switches.wheelPrize) % prizes().size();
  const auto chancesOf = [&](const Prize& prize) {
    return prize.goods.hearts && player.level < kRecordLevel ? 0 : prize.chances;
  };
  int number = chance(std::accumulate(prizes().begin(), prizes().end(), 0,
                                      [&](int sum, const Prize& prize) { return sum + chancesOf(prize); }));
  size_t place = 0;
  while ((number -= chancesOf(prizes()[place])) >= 0) ++place;
  return place;
}

// A video that has been watched comes first: the free turn may have fallen due meanwhile.
void useTurn(Player& me) {
  if (me.videoSeen) {
    me.videoSeen = false;
    ++me.videoTurns;
  } else if (mayTurnForFree(me)) {
    me.nextTurnAt = now() + kDay;
    me.videoTurns = 0;
  } else {
    throw Refusal(kNotYet);
  }
}

Json turn(Call& call) {
  auto& me = call.me();
  useTurn(me);
  const size_t place = draw(call.world, me);
  const Goods& goods = prizes()[place].goods;
  const bool joined = give(me, goods);
  Json prize = view(place, call.edition);
  if (goods.booster) prize.set("end_time_ts", me.boosterUntil);
  if (goods.unlimitedSeconds) prize.set("end_time_ts", me.unlimitedUntil);
  auto told = Json::object({{"prize", prize}});
  if (joined)
    told.set("message", Json::object({{"title", kBooster.in(call.edition)},
                                      {"message", kBoostersJoined.in(call.edition)}}));
  return told;
}

// With the totals of now: a client that asks again may have loaded the player meanwhile. Whoever does so when
// the next free turn is due, perhaps a day later, wants that one.
Json turnWheel(Call& call) {
  const auto& me = call.me();
  Json told = mayTurnForFree(me) ? Json() : ledTo(call, tap(call));
  if (told.isNull()) keep(call, tap(call), told = turn(call));
  return told.set("second_chance", stateOf(me)).set("new_coin", me.coins).set("new_heart", me.hearts);
}

Json showWheel(Call& call) {
  Json places = Json::array();
  for (size_t place = 0; place < prizes().size(); ++place) places.add(view(place, call.edition));
  return Json::object({{"lucky_spin_data", places}, {"lucky_spin_status", stateOf(call.me())}});
}

Json noteVideo(Call& call) {
  call.me().videoSeen = call.me().videoTurns < kVideoTurns;
  return Json::object({{"noted", true}});
}

// Videos are told apart by the moment at which they ended. It proves nothing, so that only so many count.
Json takeVideo(Call& call) {
  const std::string id = std::to_string(call.me().id);
  try {
    const auto& cipher = call.world.videoCipher;
    const std::string seenAt = cipher.Decrypt(call.text("seen_time"), id);
    if (cipher.Decrypt(call.text("section"), id) != "LUCKYSPIN" || !Json(seenAt).toInt64(0))
      throw Refusal(kNoVideo);
    return once(call, "video " + seenAt, noteVideo);
  } catch (const CipherError&) {
    throw Refusal(kNoVideo);
  }
}

}  // namespace

bool mayTurnForFree(const Player& player) { return player.nextTurnAt <= now() + kEarly; }

std::vector<Route> wheelRoutes() {
  return {{"/users/*/lucky_spin", showWheel},
          {"/users/*/lucky_spin/prize", turnWheel},
          {"/advertise/video", takeVideo}};
}

}  // namespace velmora::server
