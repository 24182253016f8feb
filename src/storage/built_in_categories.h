#pragma once
#include <vector>

#include "core/localization.h"
#include "storage/category_model.h"

namespace velmora {

// What a new category table begins with: the categories of the edition, titled in its language.
std::vector<CategoryModel> builtInCategories(Language language);

}  // namespace velmora
