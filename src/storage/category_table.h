#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "storage/category_model.h"
#include "storage/sqlite_helper.h"

namespace velmora {

// The question categories of the current language, each language in a file of its own. A table that has none
// yet, or whose file was lost, begins with the built-in ones. Several may be open at once. Main thread only.
class CategoryTable {
 public:
  CategoryTable();

  // All of them or, when the program ends meanwhile, none. Each takes the place of the one with its id.
  void SaveData(const std::vector<CategoryModel>& categories);
  // None when neither the table nor the server knows it. Unless `noSync` is set, a category that isn't here
  // costs one request to the server, once, and the game stands still meanwhile.
  std::optional<CategoryModel> GetDataById(int id, bool noSync = false) const;
  std::vector<CategoryModel> GetAllData(bool activeOnly) const;  // by id
  void DeleteDataById(int id);

  // Brings the table in line with the server's list before it returns. Set at start-up.
  inline static std::function<void()> synchronize = [] {};

 private:
  SQLiteHelper database_;
  std::string table_;
};

}  // namespace velmora
