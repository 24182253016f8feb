#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "model/request.h"

namespace velmora {

// One prize of the lucky wheel.
struct LuckySpinPrize {
  int id = 0;               // its place on the wheel
  std::string type;         // "coin", "heart", "booster", "unlimited_game" or another kind
  std::string description;  // of coins and hearts the number
  int value = 0;
  int boosterPower = 0;
  int64_t endTime = 0;             // of boosters and unlimited games, server time
  std::string iconPath, imageUrl;  // one of them, or none

  void Parse(const Json& prize);  // throws JsonError without a number or a value
  const std::string& picture() const { return iconPath.empty() ? imageUrl : iconPath; }
};

// The wheel as the server has last described it, and the requests that turn it. What a turn brings belongs to
// the player before anybody hears of it.
namespace LuckyWheelService {

inline std::vector<LuckySpinPrize> rewards;  // by their places
inline int64_t nextSpin = 0;                 // server time
inline bool isNextSpinFree = false;
inline bool canWatchAdToSpin = false;

// With a title and a text that the server adds to the prize, or nothing.
using PrizeReply = Callback<const LuckySpinPrize&, const Json&>;

void GetLuckyWheelData(Action onSuccess, Reply onFailure);
// `spin` names the turn: asked for once more, it brings the same prize.
void GetLuckyWheelPrize(const std::string& spin, PrizeReply onSuccess, Reply onFailure);
// By the moment at which the video ended the server knows it again.
void VerifyWatchAd(const std::string& seenAt, Action onSuccess, Reply onFailure);

}  // namespace LuckyWheelService
}  // namespace velmora
