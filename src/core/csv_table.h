#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

namespace velmora {

// A text table whose columns are read by name. The header's cells are all quoted and parted by "," alone; the
// rows below may quote their cells and must quote one that holds a comma. No line breaks inside cells, no
// escapes: a doubled quote stays doubled.
class CsvTable {
 public:
  using Column = std::unordered_map<std::string, std::string>;

  explicit CsvTable(std::string text) : text_(std::move(text)) {}

  // The cells under the first header that contains `name`, by the first cell of their row. The first of
  // several rows with one key counts; rows too short for the column are left out. Throws when rows are there
  // but no such header.
  Column GetColumn(std::string_view name) const;

 private:
  std::string text_;
};

}  // namespace velmora
