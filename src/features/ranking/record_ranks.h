#pragma once
#include <initializer_list>
#include <optional>
#include <vector>

#include "core/utils.h"
#include "model/abstract_player.h"

// The rankings of record mode: players, friends and clans, of today, this week and all time. Each is read
// once from the "data" of its reply and then only looked at. What a list offers beside its rows decides what
// its view shows: it asks by dynamic_cast.
namespace velmora {

// Since when somebody has held the first place, by the server's clock.
struct FlagHold {
  int64_t heldSince = Utils::Now();
  void ParseFlagHoldTime(const Json& json);
};

class RankListPlayer : public AbstractPlayer, public FlagHold {
 public:
  int recordScore = 0;
  int recordRank = 0;  // 0: none

  explicit RankListPlayer(const Json& row);
};

class RankedClanModel : public AbstractClanModel, public FlagHold {
 public:
  explicit RankedClanModel(const Json& row);  // throws JsonError without an id
};

template <class Row>
std::vector<Row> readRows(const Json& list) {
  return {list.items().begin(), list.items().end()};
}

// The rows, in the server's order: its best, and after them those around the player.
template <class Row>
class IRankList {
 public:
  virtual ~IRankList() = default;
  const std::vector<Row>& Rows() const { return rows_; }
  int OwnRowPosition() const { return ownRowPosition_; }   // from 1; 0 without the player
  bool ScrollToOwnRow() const { return scrollToOwnRow_; }  // it lies below the best

 protected:
  explicit IRankList(std::initializer_list<const Json*> lists);

 private:
  std::vector<Row> rows_;
  int ownRowPosition_ = 0;
  bool scrollToOwnRow_ = false;
};
using IPlayerRankList = IRankList<RankListPlayer>;
using IClanRankList = IRankList<RankedClanModel>;

// Ends with the day or week.
class IRankPeriodEnd {
 public:
  int64_t PeriodEndTime() const { return end_; }  // by the server's clock

 protected:
  explicit IRankPeriodEnd(const Json& remaining) : end_(Utils::Now() + remaining.toInt64(0)) {}
  virtual ~IRankPeriodEnd() = default;

 private:
  int64_t end_;
};

// Knows who won the day or week before.
template <class Row>
class ILastTop {
 public:
  const std::vector<Row>& LastTop() const { return rows_; }

 protected:
  explicit ILastTop(const Json& list) : rows_(readRows<Row>(list)) {}
  virtual ~ILastTop() = default;

 private:
  std::vector<Row> rows_;
};
using ILastTopPlayers = ILastTop<RankListPlayer>;
using ILastTopClans = ILastTop<RankedClanModel>;

// Knows who holds the best record ever, and since when.
template <class Row>
class IBest {
 public:
  const std::optional<Row>& Best() const { return best_; }

 protected:
  IBest(const std::vector<Row>& rows, const Json& holder) {
    if (rows.empty()) return;
    best_ = rows.front();
    best_->ParseFlagHoldTime(holder);
  }
  virtual ~IBest() = default;

 private:
  std::optional<Row> best_;
};
using IBestPlayer = IBest<RankListPlayer>;
using IBestClan = IBest<RankedClanModel>;

struct DailyPlayerRankList : IPlayerRankList, IRankPeriodEnd, ILastTopPlayers {
  explicit DailyPlayerRankList(const Json& data)
      : IRankList({&data["daily_rank"]}),
        IRankPeriodEnd(data["remaining_daily_record_time"]),
        ILastTop(data["last_daily_rank"]) {}
};

struct WeeklyPlayerRankList : IPlayerRankList, IRankPeriodEnd, ILastTopPlayers {
  explicit WeeklyPlayerRankList(const Json& data)
      : IRankList({&data["weekly_rank"]}),
        IRankPeriodEnd(data["remaining_weekly_record_time"]),
        ILastTop(data["last_weekly_rank"]) {}
};

struct BestRankPlayerList : IPlayerRankList, IBestPlayer {
  explicit BestRankPlayerList(const Json& data)
      : IRankList({&data["best_rank"], &data["near_my_best_rank"]}),
        IBest(Rows(), data["user_flag_hold_best_record"]) {}
};

struct FriendsDailyRank : IPlayerRankList, IRankPeriodEnd {
  explicit FriendsDailyRank(const Json& data)
      : IRankList({&data["friends_daily_rank"]}), IRankPeriodEnd(data["remaining_daily_record_time"]) {}
};

struct FriendRanklistData : IPlayerRankList, IRankPeriodEnd {
  explicit FriendRanklistData(const Json& data)
      : IRankList({&data["friends_weekly_rank"]}), IRankPeriodEnd(data["remaining_weekly_record_time"]) {}
};

struct FriendsBestRankList : IPlayerRankList {
  explicit FriendsBestRankList(const Json& data) : IRankList({&data["friends_best_rank"]}) {}
};

struct ClanRankList : IClanRankList, IRankPeriodEnd, ILastTopClans {
  explicit ClanRankList(const Json& data)
      : IRankList({&data["clan_daily_rank"]}),
        IRankPeriodEnd(data["remaining_daily_record_time"]),
        ILastTop(data["last_clan_daily_rank"]) {}
};

struct ClanWeeklyRanking : IClanRankList, IRankPeriodEnd, ILastTopClans {
  explicit ClanWeeklyRanking(const Json& data)
      : IRankList({&data["clan_weekly_rank"]}),
        IRankPeriodEnd(data["remaining_weekly_record_time"]),
        ILastTop(data["last_clan_weekly_rank"]) {}
};

struct ClanRankListAlt : IClanRankList, IBestClan {  // of all time
  explicit ClanRankListAlt(const Json& data)
      : IRankList({&data["clan_best_rank"], &data["near_my_clan_best_rank"]}),
        IBest(Rows(), data["clan_flag_hold_best_record"]) {}
};

}  // namespace velmora
