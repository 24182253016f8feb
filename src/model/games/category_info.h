#pragma once
#include <string>

#include "core/json.h"

namespace velmora {

// The category of a round or of a statistic. The category table knows its title in the player's language and
// its picture; where it doesn't, the given title stays and there is no picture.
class CategoryInfo {
 public:
  explicit CategoryInfo(int id);
  explicit CategoryInfo(const Json& json);
  CategoryInfo(int id, std::string name) : id_(id), title_(std::move(name)) {}  // without asking the table

  int id() const { return id_; }
  const std::string& title() const { return title_; }
  const std::string& imagePath() const { return imagePath_; }

 private:
  void LoadFromTable();

  int id_ = 0;
  std::string title_, imagePath_;
};

}  // namespace velmora
