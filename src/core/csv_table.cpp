#include "core/csv_table.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <vector>

namespace velmora {
namespace {

constexpr std::string_view kHeaderSeparator = "\",\"";

// The part before the next separator; `text` goes on behind it, and is none after the last part.
std::string_view cut(std::string_view& text, std::string_view separator) {
  size_t end = text.find(separator);
  std::string_view part = text.substr(0, end);
  text = end == text.npos ? std::string_view() : text.substr(end + separator.size());
  return part;
}

// The header's number of the column, or none.
std::optional<size_t> columnNumber(std::string_view header, std::string_view name) {
  for (size_t column = 0; header.data(); ++column) {
    if (cut(header, kHeaderSeparator).find(name) != header.npos) return column;
  }
  return std::nullopt;
}

std::string trimmed(std::string_view cell) {
  size_t start = std::min(cell.find_first_not_of(" \""), cell.size());
  size_t end = cell.find_last_not_of('"') + 1;
  return std::string(cell.substr(start, end - std::min(start, end)));
}

// Splits at the commas outside quotes: those with an even number of quotes behind them.
std::vector<std::string_view> cellsOf(std::string_view line) {
  std::vector<std::string_view> cells;
  bool quoted = std::count(line.begin(), line.end(), '"') % 2 != 0;
  size_t start = 0;
  for (size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '"') quoted = !quoted;
    if (line[i] != ',' || quoted) continue;
    cells.push_back(line.substr(start, i - start));
    start = i + 1;
  }
  cells.push_back(line.substr(start));
  return cells;
}

}  // namespace

CsvTable::Column CsvTable::GetColumn(std::string_view name) const {
  std::string_view rest = text_;
  const std::string_view header = cut(rest, "\n");
  const std::optional<size_t> column = columnNumber(header, name);
  Column texts;
  while (rest.data()) {
    if (!column) throw std::out_of_range("the table has no column " + std::string(name));
    const auto cells = cellsOf(cut(rest, "\n"));
    if (*column < cells.size()) texts.try_emplace(trimmed(cells[0]), trimmed(cells[*column]));
  }
  return texts;
}

}  // namespace velmora
