#pragma once
#include "server/record/record_game.h"
#include "server/scores.h"

// The best that players have reached in record mode, each day, each week and ever. Of equal ones the earlier
// stands first.
namespace velmora::server {

// Each edition has a board for all categories together and one for each.
std::string recordBoard(Edition edition, int category = kAllCategories);
// Clans by the best that one of their members has reached for them, in all categories.
std::string clanRecordBoard(Edition edition);

struct RecordList {
  std::string board;
  Period period = Period::Ever;
  int ago = 0;  // 1 is the period before the running one
};
struct Standing {
  int64_t id = 0;
  int score = 0;
  int place = 0;  // from 1
};

int recordOf(World& world, const RecordList& list, int64_t who);  // 0 when there is none
int placeOf(World& world, const RecordList& list, int64_t who);   // the same
// A player's own, in whichever language they have played.
int bestOf(World& world, int64_t player, Period period, int category = kAllCategories);
std::vector<Standing> standings(World& world, const RecordList& list, int from, int count);
std::vector<Standing> standingsAmong(World& world, const RecordList& list, const std::vector<int64_t>& ids);

// Counts a score that somebody has reached, unless they have been better.
void reach(World& world, const std::string& board, int64_t who, int score);
// Many at once: rows of the table.
void reachAll(World& world, const std::vector<std::string>& boards, const std::vector<Json>& rows);

// How long somebody has been the best of a board, now or the last time.
struct Lead {
  int64_t seconds = 0;
  bool now = false;
};
Lead leadOf(World& world, const std::string& board, int64_t who);

}  // namespace velmora::server
