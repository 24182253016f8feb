#pragma once
#include <string>

namespace velmora {

// A question category as the category table keeps it.
struct CategoryModel {
  static constexpr auto defaultImage = "Images/categories/nullCategoryCat";  // when no picture can be shown

  int id = 0;
  std::string title;  // in the table's language
  int priority = 0;
  bool isLocal = true;   // the picture lies on this device
  bool isActive = true;  // the server still offers it
  std::string imgUrl;    // name of a built-in picture, or the web address of a downloaded one
};

}  // namespace velmora
