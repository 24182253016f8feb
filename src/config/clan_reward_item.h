#pragma once

namespace velmora {

enum ClanRewardType { CLAN_REWARD_COIN, CLAN_REWARD_XP, CLAN_REWARD_SCORE };

// One reward of a finished clan game.
struct ClanRewardItem {
  ClanRewardType type;
  int value;
};

}  // namespace velmora
