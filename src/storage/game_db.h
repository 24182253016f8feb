#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/serial_queue.h"

namespace velmora {

class SQLiteHelper;

// The rounds in progress, one encrypted record for each game. A worker saves, loads and deletes in the order
// of the calls, so that a late save never brings back what was deleted after it. Main thread only.
class GameDB {
 public:
  static GameDB& GetInstance();

  GameDB();
  ~GameDB();

  // Replaces the game's record with what `data` makes, on the worker. A save that fails is logged and leaves
  // the record as it was.
  void SaveData(int64_t gameId, std::function<std::string()> data);
  std::optional<std::string> GetDataById(int64_t gameId);  // as of all saves asked for so far
  std::vector<std::string> GetAllData();                   // by game
  void DeleteDataById(int64_t gameId);
  // For what a later version keeps beside the records. Both are part of the statement, so only the program's
  // own words may come here. Nothing when it is there already.
  void AddColumn(const std::string& name, const std::string& type);
  void CloseDb();  // after what was asked for; the next call opens it again

 private:
  SQLiteHelper& table();  // on the worker

  std::unique_ptr<SQLiteHelper> table_;
  SerialQueue queue_;
};

}  // namespace velmora
