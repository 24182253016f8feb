#pragma once
#include "features/ranking/ranked_rows.h"
#include "model/clan/abstract_clan_model.h"
#include "model/request.h"

namespace velmora {

// The ranking of clans by their scores.
class ClanRankRequest : public RankedRows<AbstractClanModel>,
                        public std::enable_shared_from_this<ClanRankRequest> {
 public:
  void GetClanRank(Reply onSuccess, Reply onFailure);
};

}  // namespace velmora
