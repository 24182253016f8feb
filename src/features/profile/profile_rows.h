#pragma once
#include <vector>

#include "content/catalogues.h"
#include "engine/image.h"
#include "engine/label.h"
#include "model/games/category_info.h"
#include "model/honor.h"

namespace velmora {

// One award of the catalogue in a profile, with how often the player has earned it. One that they lack keeps
// the template's faint picture.
class AwardScript : public Component {
 public:
  Ref<Image> awardImage;
  Ref<Label> awardTitle, awardCountText;
  Ref<Node> awardCount, counterBadge;  // both grow with a long count
  Ref<Node> detailsBoard;              // behind an earned one

  void Setup(const RewardComponentModel& award, const std::vector<Honor>& honors);
  static void describe(Describe& t);

 private:
  void ResizeCountBadge(size_t digits);
};

// How many answers in a category were right.
class CategoryPercentage : public Component {
 public:
  Ref<Label> percentageText, categoryTitle;
  Ref<Image> categoryImage;
  Ref<Node> percentageRect;
  Ref<Node> progressBarRect;  // in the template as wide as for 100 per cent

  using Shares = std::vector<std::pair<CategoryInfo, double>>;  // in per cent
  static void FillList(Node& list, Node& cell, const Shares& shares);
  void Setup(const CategoryInfo& category, double share, const std::string& pictureUrl);
  void GrowBar();
  static void describe(Describe& t);
};

}  // namespace velmora
