#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "core/json.h"
#include "model/avatar_model.h"
#include "model/clan/abstract_clan_model.h"
#include "model/currency_counter.h"

namespace velmora {

// A player as any screen shows one. Copies share avatar and coins: a profile that is open shows what its
// player has just put on.
class AbstractPlayer {
 public:
  int64_t id = -1;  // -1: nobody
  std::string username;
  int level = 0;
  std::shared_ptr<AvatarModel> avatar = std::make_shared<AvatarModel>();
  bool isOnline = false;
  int score = 0;
  std::shared_ptr<AbstractClanModel> clan;  // none without a clan
  std::shared_ptr<CoinCounter> coin = std::make_shared<CoinCounter>();

  AbstractPlayer() = default;
  explicit AbstractPlayer(const Json& json) { ParseUser(json); }

  // What the server leaves out stays as it was, but for a missing name, and a missing clan, which means that
  // there is none.
  void ParseUser(const Json& json);
  void CopyUser(const AbstractPlayer& other);  // all but score and clan
  bool HasClan() const;
  bool HasNoClan() const { return !HasClan(); }
  bool IsUnset() const { return id == -1; }
  void SetRandomOpponentName();
};

}  // namespace velmora
