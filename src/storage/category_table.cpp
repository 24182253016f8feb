/*
 * Keeps the categories of one language in an SQLite table. The constructor settles file and table
 * by the language current at that time, makes the table and fills an empty one; a later change of
 * language doesn't move an open object. A lookup by id that misses may call synchronize() and then
 * reads the table again.
 */
#include "storage/category_table.h"

#include <set>

#include "core/localization.h"
#include "storage/built_in_categories.h"

namespace velmora {

namespace {

// Persian has the plain name "CategoryDB"; another language adds a hyphen and its code.
std::string fileName() {
  std::string name = "CategoryDB";
  return Localization::currentLanguage == Language::Fa ? name : name + "-" + Localization::GetLanguageCode();
}

std::string tableName() {
  switch (Localization::currentLanguage) {
    case Language::Eng:
      return "categoriesEng";
    case Language::Fa:
      return "categoriesFa";
    case Language::Ar:
      break;
  }
  return "categoriesAr";
}

// Reads by position, so the order of columns in CREATE TABLE, of the values in SaveData() and of
// CategoryModel's fields must stay the same.
CategoryModel category(const Statement& row) {
  return {row.shortNumber(0), row.text(1),        row.shortNumber(2),
          row.number(3) != 0, row.number(4) != 0, row.text(5)};
}

}  // namespace

CategoryTable::CategoryTable() : database_(fileName()), table_(tableName()) {
  database_
      .GetDbCommand("CREATE TABLE IF NOT EXISTS " + table_ +
                    " ( Id INTEGER PRIMARY KEY, Title VARCHAR(50), Priority INTEGER, IsLocal BOOLEAN, "
                    "IsActive BOOLEAN, ImgUrl TEXT )")
      .run();
  // Looks for any row, not for a new file: a table whose rows were all deleted is filled again
  // too.
  if (!database_.GetDbCommand("SELECT 1 FROM " + table_).next())
    SaveData(builtInCategories(Localization::currentLanguage));
}

void CategoryTable::SaveData(const std::vector<CategoryModel>& categories) {
  // SQLite refuses a BEGIN within an open transaction, so this can't be called inside another one
  // on the same connection.
  database_.GetDbCommand("BEGIN").run();
  for (const auto& c : categories)
    database_
        .GetDbCommand("INSERT OR REPLACE INTO " + table_ + " VALUES (?, ?, ?, ?, ?, ?)", c.id, c.title,
                      c.priority, c.isLocal, c.isActive, c.imgUrl)
        .run();
  database_.GetDbCommand("COMMIT").run();
}

std::optional<CategoryModel> CategoryTable::GetDataById(int id, bool noSync) const {
  {
    auto row = database_.GetDbCommand("SELECT * FROM " + table_ + " WHERE Id = ?", id);
    if (row.next()) return category(row);
  }
  // A synchronisation brings all that there is, so that a miss isn't worth a second wait: the next one, for
  // another category, brings this one as well.
  static std::set<int> missed;
  // The set is shared by all objects and languages until the program ends. noSync is tested first,
  // so such a lookup doesn't use up the id's one request. The id goes in before synchronize(), so
  // a lookup of it from in there returns none instead of starting another.
  if (noSync || !missed.insert(id).second) return {};
  synchronize();
  return GetDataById(id, true);
}

std::vector<CategoryModel> CategoryTable::GetAllData(bool activeOnly) const {
  std::vector<CategoryModel> categories;
  auto row = database_.GetDbCommand("SELECT * FROM " + table_ + " ORDER BY Id");
  while (row.next()) {
    auto found = category(row);
    if (found.isActive || !activeOnly) categories.push_back(std::move(found));
  }
  return categories;
}

void CategoryTable::DeleteDataById(int id) {
  database_.GetDbCommand("DELETE FROM " + table_ + " WHERE Id = ?", id).run();
}

}  // namespace velmora
