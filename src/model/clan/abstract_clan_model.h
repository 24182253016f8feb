#pragma once
#include <cstdint>
#include <string>

#include "core/clan_rules.h"
#include "core/json.h"
#include "model/request.h"

namespace velmora {

class ClanModel;

// A clan as everything that only mentions it knows it.
class AbstractClanModel {
 public:
  int64_t id = 0;
  int score = 0;
  std::string title;
  int size = 0;  // members
  int64_t rank = 0;

  AbstractClanModel() = default;
  explicit AbstractClanModel(const Json& json) { ParseClanData(json); }
  virtual ~AbstractClanModel() = default;
  void ParseClanData(const Json& json);  // throws JsonError without an id

  // Makes the signed-in player a member, or asks the clan's leaders to; then nothing has changed yet.
  // `privacyType`: the clan's, where it is known.
  void Join(JoinRequestSource source, const std::string& privacyType, Reply onSuccess, Reply onFailure) const;
  // Brings the whole clan of the signed-in player, which CurrentGameHolder then holds.
  void ClanLoad(Reply onSuccess, Reply onFailure) const;
  // Any clan, for its profile.
  void ClanFetch(Callback<const std::shared_ptr<ClanModel>&> onSuccess, Reply onFailure) const;
};

}  // namespace velmora
