#pragma once
#include <array>
#include <optional>

#include "features/ranking/ranked_rows.h"
#include "features/ranking/ranking_cell_player.h"
#include "model/request.h"

namespace velmora {

// What a ranking counts, in the server's words.
namespace RankListType {
inline constexpr auto WRITERS = "WRITERS";
inline constexpr auto SCORE = "SCORE";
inline constexpr auto WEEKLY = "WEEKLY";
inline constexpr auto LEVEL = "LEVEL";
inline constexpr auto TROPHY = "TROPHY";
inline constexpr auto CLAN = "CLAN";  // ClanRankRequest
}  // namespace RankListType

// One ranking of players.
class RankListService : public RankedRows<RankingCellPlayer>,
                        public std::enable_shared_from_this<RankListService> {
 public:
  // So many ranks get this medal, counted on from those of the better one, and so many coins each.
  struct Reward {
    int count = 0, coins = 0;
  };

  std::string listType;           // of the latest request
  int64_t endTime = 0;            // of the week, by the server's clock
  std::array<Reward, 3> rewards;  // of the week, for each Medal

  void GetRankList(const std::string& type, Reply onSuccess, Reply onFailure);
  void GetWritersRankList(Reply onSuccess, Reply onFailure);

  std::optional<Medal> MedalOf(int rank) const;  // only this week's list has any

 private:
  void ask(const char* path, const Form& form, const char* name, Reply onSuccess, Reply onFailure);
  void ParseRankList(const Json& data);
  void ParseWeeklyRewards(const Json& data);
};

}  // namespace velmora
