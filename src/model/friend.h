#pragma once
#include "model/abstract_player.h"

namespace velmora {

// Somebody on the signed-in player's list.
class Friend : public AbstractPlayer {
 public:
  Friend() = default;
  explicit Friend(const AbstractPlayer& player) {
    CopyUser(player);
    clan = player.clan;
  }
  explicit Friend(const Json& json) : AbstractPlayer(json) {}
};

}  // namespace velmora
