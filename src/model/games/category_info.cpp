/*
 * Builds a category from an id or JSON, then lets its row in the category table, if there is one,
 * replace title and picture.
 */
#include "model/games/category_info.h"

#include "storage/category_table.h"

namespace velmora {

CategoryInfo::CategoryInfo(int id) : id_(id) { LoadFromTable(); }

CategoryInfo::CategoryInfo(const Json& json) : id_(json["id"].toInt()), title_(json["title"].toText("")) {
  LoadFromTable();
}

void CategoryInfo::LoadFromTable() {
  auto row = CategoryTable().GetDataById(id_);
  if (!row) return;
  title_ = row->title;
  imagePath_ = row->imgUrl;
}

}  // namespace velmora
