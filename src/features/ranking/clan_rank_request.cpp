/*
 * Asks the server for the ranking of clans and has the reply parsed into the two lists that the
 * page shows.
 */
#include "features/ranking/clan_rank_request.h"

#include "config/request_names.h"
#include "config/server_paths.h"

namespace velmora {

void ClanRankRequest::GetClanRank(Reply onSuccess, Reply onFailure) {
  // The handler shares ownership of this object, so the lists still exist when the reply comes;
  // the object must therefore be held by a shared_ptr.
  request(ServerPaths::clanRanking, {}, RequestNames::getClanRanks, onSuccess, onFailure,
          [me = shared_from_this()](const Json& reply) { me->ParseRows(reply["data"]); });
}

}  // namespace velmora
