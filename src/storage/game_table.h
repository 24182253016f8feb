#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/json.h"
#include "storage/sqlite_helper.h"

namespace velmora {

// JSON objects under numbers, as text. A text that is none throws JsonError.
class GameTable {
 public:
  explicit GameTable(const std::string& dbName = "");  // empty: "GameDB"

  void AddData(int id, const Json& data);    // in place of the one that is there
  void UpdateRow(int id, const Json& data);  // nothing when there is none
  std::optional<Json> GetDataById(int id) const;
  std::vector<Json> GetAllData() const;  // by id
  void DeleteDataById(int id);

 private:
  SQLiteHelper database_;
};

}  // namespace velmora
