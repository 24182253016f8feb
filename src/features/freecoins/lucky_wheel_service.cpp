/*
 * Turns the server's replies about the wheel into the shared state in the header and credits what
 * a turn has won. The requests hand a reader to request() next to their callbacks; the reader
 * updates the wheel and the player, and the success callback then uses the result. Loading
 * replaces the prizes and the state of the next turn, winning a prize updates that state and the
 * player's balance, and reporting a watched video changes nothing here.
 */
#include "features/freecoins/lucky_wheel_service.h"

#include <algorithm>
#include <memory>

#include "config/request_names.h"
#include "config/server_flags.h"
#include "config/server_paths.h"
#include "core/cipher/payload_cipher.h"
#include "core/settings.h"
#include "core/utils.h"
#include "model/local_player.h"

namespace velmora {

void LuckySpinPrize::Parse(const Json& prize) {
  id = prize["id"].toInt();
  type = prize["type"].toText("");
  description = prize["description"].toText("");
  value = prize["value"].toInt();
  boosterPower = prize["booster_power"].toInt(0);
  // For other types endTime stays 0, which give never reads.
  if (type == "booster" || type == "unlimited_game") endTime = prize["end_time_ts"].toInt64(0);
  // An image that is present but empty leaves the prize without a picture, whereas a missing one
  // lets the type choose a built-in icon below.
  if (prize.has("image") && prize["image"].toText("").empty()) return;
  // A known type wins over the server's image. A booster of power 2 gets
  // "Images/currency/booster2"; one without a power falls through to imageUrl like an unknown
  // type.
  if (type == "coin")
    iconPath = "Images/currency/bankCoin";
  else if (type == "heart")
    iconPath = "Images/currency/heartIcon";
  else if (type == "booster" && boosterPower)
    iconPath = "Images/currency/booster" + std::to_string(boosterPower);
  else if (type == "unlimited_game")
    iconPath = "Images/currency/unlimitedGameIcon";
  else
    imageUrl = prize["image"].toText("");
}

namespace LuckyWheelService {
namespace {

LocalPlayer& me() { return LocalPlayer::GetInstance(); }
std::string path(const char* end) { return "/users/" + std::to_string(me().id) + end; }

LuckySpinPrize prizeOf(const Json& json) {
  LuckySpinPrize prize;
  prize.Parse(json);
  return prize;
}

void readState(const Json& state) {
  // A reply without this part keeps the state known so far.
  if (state.empty()) return;
  // The conversions come before the first assignment, so if one of them throws, the old state
  // stays whole instead of being half replaced.
  const int64_t next = state["next_free_lucky_spin"].toInt64();
  const bool free = state["free_lucky_spin"].toBool();
  canWatchAdToSpin = state["paid_lucky_spin"]["available"].toBool();
  nextSpin = next;
  isNextSpinFree = free;
  // The flag needs both conditions: a free turn that is due in 60 seconds sets isNextSpinFree but
  // leaves this false.
  ServerFlags::hasFreeLuckySpin = free && Utils::SecondsUntil(next) <= 0;
}

void readWheel(const Json& data) {
  // Prizes are collected apart and moved into rewards at the end, so a prize that fails to parse
  // leaves the former wheel in place, as does an empty list. The sort puts them in the order of
  // their places and keeps the server's order for equal ids.
  std::vector<LuckySpinPrize> prizes;
  for (const Json& prize : data["lucky_spin_data"].items()) prizes.push_back(prizeOf(prize));
  std::ranges::stable_sort(prizes, {}, &LuckySpinPrize::id);
  readState(data["lucky_spin_status"]);
  if (!prizes.empty()) rewards = std::move(prizes);
}

// The total is that of the server if it tells it. After a lost reply the player may have been loaded with the
// prize.
void add(CurrencyCounter& counter, int won, const Json& total) {
  // With 100 coins and 50 won, a reply without a total gives 150. If the player was already
  // reloaded with 150 and the server says 150, the count stays there instead of rising to 200.
  counter.SetAmount(total.toInt(counter.amount + won));
}

void give(const LuckySpinPrize& prize, const Json& data) {
  // The amount is carried as text in the description; if it is no number, it counts as 0.
  const int amount = Json(prize.description).toInt(0);
  if (prize.type == "coin") add(*me().coin, amount, data["new_coin"]);
  if (prize.type == "heart") add(me().hearts, amount, data["new_heart"]);
  // End times are absolute and move only forward, so the same prize given twice adds nothing, and
  // an earlier end does not shorten what the player already has.
  if (prize.type == "booster" && prize.endTime > me().booster.BoosterExpireAt)
    me().booster.UpdateStatus(prize.endTime);
  int64_t& unlimitedUntil = me().unlimitedGames.expiresAt;
  if (prize.type == "unlimited_game") unlimitedUntil = std::max(unlimitedUntil, prize.endTime);
}

}  // namespace

void GetLuckyWheelData(Action onSuccess, Reply onFailure) {
  request(
      path(ServerPaths::luckySpin), {}, RequestNames::luckyWheelLoad,
      [onSuccess = onSuccess.pinned()] { onSuccess(); }, onFailure,
      [](const Json& reply) { readWheel(reply["data"]); });
}

void GetLuckyWheelPrize(const std::string& spin, PrizeReply onSuccess, Reply onFailure) {
  // Shared between the two lambdas: read fills it from the reply and won passes it on, so read has
  // to run first.
  const auto prize = std::make_shared<LuckySpinPrize>();
  const auto read = [prize](const Json& reply) {
    const Json& data = reply["data"];
    *prize = prizeOf(data["prize"]);
    readState(data["second_chance"]);
    // Must follow readState, which has just set nextSpin from the same reply.
    me().nextFreeLuckySpinAt = nextSpin;
    give(*prize, data);
  };
  const auto won = [prize, onSuccess = onSuccess.pinned()](const Json& reply) {
    const Json& message = reply["data"]["message"];
    // A message without text becomes an empty Json, which LuckyWheelPrizePopup::Open takes as
    // nothing to show after closing.
    onSuccess(*prize, message["message"].empty() ? Json() : message);
  };
  request(path(ServerPaths::luckySpinPrize), {{"request_id", spin}}, RequestNames::luckyWheelPrize, won,
          onFailure, read);
}

void VerifyWatchAd(const std::string& seenAt, Action onSuccess, Reply onFailure) {
  const auto sealed = [](const std::string& text) {
    return PayloadCipher::GetInstance().XorTransform(text, std::to_string(me().id), false, {},
                                                     Settings::text("cipher.adKeyPart"),
                                                     Settings::text("cipher.adSaltPart"));
  };
  // No reader is passed: success tells the caller that the video has been accepted, and the prize
  // still takes a call to GetLuckyWheelPrize.
  request(
      ServerPaths::advertiseVideo, {{"seen_time", sealed(seenAt)}, {"section", sealed("LUCKYSPIN")}},
      RequestNames::luckyWheelVerifyAd, [onSuccess = onSuccess.pinned()] { onSuccess(); }, onFailure);
}

}  // namespace LuckyWheelService
}  // namespace velmora
