#pragma once
#include <map>
#include <memory>
#include <string>
#include <type_traits>

#include "server/database.h"

namespace velmora::server {

// How a field of a record stands in its column. Records with fields of their own kinds add overloads beside
// their type.
template <class Value>
Json toColumn(const Value& value) {
  if constexpr (std::is_enum_v<Value>)
    return static_cast<int>(value);
  else
    return value;
}
template <class Value>
void fromColumn(const Json& column, Value& value) {
  if constexpr (std::is_same_v<Value, std::string>)
    value = column.toText("");
  else if constexpr (std::is_enum_v<Value>)
    value = static_cast<Value>(column.toInt(0));
  else if constexpr (std::is_same_v<Value, bool>)
    value = column.toBool(false);
  else if constexpr (std::is_floating_point_v<Value>)
    value = static_cast<Value>(column.toDouble(0));
  else
    value = static_cast<Value>(column.toInt64(0));
}

// The records of one kind as work with them sees it: read once, changed in place, and written or forgotten
// together. A Record has an id, a table's name, equality, and a function `fields` that names its columns in
// one place. A new field becomes a new column by itself, with the field's first value for records that are
// there already.
template <class Record>
class Table {
 public:
  explicit Table(Database& database) : database_(database) {
    database.run(std::string("CREATE TABLE IF NOT EXISTS ") + Record::kTable +
                 " (id INTEGER PRIMARY KEY AUTOINCREMENT)");
    Json there;
    for (const auto& column : database.rows(std::string("PRAGMA table_info(") + Record::kTable + ")"))
      there.set(column["name"].toText(), true);
    Record sample;
    fields(sample, [&](const char* name, auto& value) {
      columns_ += std::string(columns_.empty() ? "" : ", ") + name;
      places_ += places_.empty() ? "?" : ", ?";
      if (!there.has(name))
        database.run(std::string("ALTER TABLE ") + Record::kTable + " ADD COLUMN " + name + " DEFAULT " +
                     database.row("SELECT quote(?) AS text", {toColumn(value)})["text"].toText());
    });
  }

  // None when there is no such record. It stays where it is until the work ends.
  Record* find(int64_t id) {
    auto& entry = entries_[id];
    if (!entry) {
      auto row = database_.row("SELECT " + columns_ + " FROM " + Record::kTable + " WHERE id = ?", {id});
      if (row.isNull()) return nullptr;
      Record record;
      record.id = id;
      fields(record, [&](const char* name, auto& value) {
        if (!row[name].isNull()) fromColumn(row[name], value);
      });
      entry = std::make_unique<Entry>(Entry{record, record});
    }
    return &entry->now;
  }

  // With the next free id, unless it has one.
  Record& add(Record record) {
    auto row = values(record);
    row.push_back(record.id ? Json(record.id) : Json());
    database_.run(
        "INSERT INTO " + std::string(Record::kTable) + " (" + columns_ + ", id) VALUES (" + places_ + ", ?)",
        row);
    record.id = database_.lastId();
    return (entries_[record.id] = std::make_unique<Entry>(Entry{record, record}))->now;
  }

  // Writes what changed, so that statements see it.
  void flush() {
    for (auto& [id, entry] : entries_) {
      if (!entry || entry->now == entry->stored) continue;
      auto row = values(entry->now);
      row.push_back(id);
      database_.run("UPDATE " + std::string(Record::kTable) + " SET (" + columns_ + ") = (" + places_ +
                        ") WHERE id = ?",
                    row);
      entry->stored = entry->now;
    }
  }
  void forget() { entries_.clear(); }

 private:
  struct Entry {
    Record now, stored;
  };

  static std::vector<Json> values(const Record& record) {
    std::vector<Json> all;
    fields(const_cast<Record&>(record), [&](const char*, auto& value) { all.push_back(toColumn(value)); });
    return all;
  }

  Database& database_;
  std::string columns_, places_;
  std::map<int64_t, std::unique_ptr<Entry>> entries_;
};

}  // namespace velmora::server
