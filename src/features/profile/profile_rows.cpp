/*
 * Fills two kinds of rows in a profile: awards with a count, and categories with a bar for the
 * share of right answers. Both Setups start from the sizes in the template and scale them in
 * place, so a row has to be a fresh copy and be set up once. GrowBar animates a category's bar to
 * the width that its Setup has left.
 */
#include "features/profile/profile_rows.h"

#include <algorithm>
#include <cmath>

#include "content/asset_update_manager.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<AwardScript> awardType("AwardScript");
static const Registered<CategoryPercentage> categoryType("CategoryPercentage");

void AwardScript::Setup(const RewardComponentModel& award, const std::vector<Honor>& honors) {
  AssetUpdateManager::Instance().LoadAndSetTexture(award.image_url, awardImage.get());
  awardTitle->setText(award.type);
  // The catalogue supplies the award and honors says whether it was earned, matched by id. Without
  // a match the count and the colour stay as in the template.
  const auto earned = std::ranges::find(honors, award.id, &Honor::id);
  detailsBoard->setActive(earned != honors.end());
  counterBadge->setActive(earned != honors.end());
  if (earned == honors.end()) return;
  awardImage->setColor(Color());
  const std::string count = std::to_string(earned->number);
  awardCountText->setText("x" + count);
  ResizeCountBadge(count.size());
}

void AwardScript::ResizeCountBadge(size_t digits) {
  // One digit fits the template. Two add 10 to each side of the badge and double the width of the
  // count; three add 20 and triple it.
  if (digits < 2) return;
  const auto n = static_cast<float>(digits);
  const float more = 10 * n - 10;
  counterBadge->setSize({counterBadge->width() + more, counterBadge->height() + more});
  awardCount->setWidth(awardCount->width() * n);
}

void AwardScript::describe(Describe& t) {
  using A = AwardScript;
  t.members<&A::awardImage, &A::awardTitle, &A::awardCountText, &A::awardCount, &A::counterBadge,
            &A::detailsBoard>();
}

void CategoryPercentage::FillList(Node& list, Node& cell, const Shares& shares) {
  // One table serves all rows of the list.
  const CategoryTable table;
  HierarchyUtils::FillList<CategoryPercentage>(list, cell, shares, [&table](auto& row, const auto& entry) {
    // A category that the table doesn't know gets the default picture.
    const auto known = table.GetDataById(entry.first.id(), true);
    row.Setup(entry.first, entry.second, known ? known->imgUrl : CategoryModel::defaultImage);
  });
}

void CategoryPercentage::GrowBar() {
  // Reads the target width before setting it to 0, so Setup must have run first.
  const float full = progressBarRect->width();
  progressBarRect->setWidth(0);
  Tween::width(*progressBarRect, full, 1);
}

void CategoryPercentage::Setup(const CategoryInfo& category, double share, const std::string& pictureUrl) {
  constexpr double kRoomForText = 13;
  AssetUpdateManager::Instance().LoadAndSetTexture(pictureUrl, categoryImage.get());
  categoryTitle->setText(category.title());
  // Without its fraction. But 29 may come as 28.999999999999996, since the server tells a clan's as 0.29.
  percentageText->setText(Utils::FormatPercent(static_cast<int64_t>(share + 1e-9)));
  // A template 300 wide becomes 120 for a share of 40.
  progressBarRect->setWidth(progressBarRect->width() * static_cast<float>(share / 100));
  // From 13 per cent on, the text stays where the template has it. Below that the bar is too short
  // for it, so it moves to the middle of its parent and turns blue.
  if (share >= kRoomForText) return;
  percentageRect->setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  percentageRect->setPivot({0.5f, 0.5f});
  percentageRect->setPosition({0, 0});
  percentageText->setColor(ThemeColors::GetBlue(9));
  percentageText->changeStyle([](TextStyle& style) { style.horizontal = TextStyle::Horizontal::Centre; });
}

void CategoryPercentage::describe(Describe& t) {
  using C = CategoryPercentage;
  t.members<&C::percentageText, &C::percentageRect, &C::categoryTitle, &C::categoryImage,
            &C::progressBarRect>();
}

}  // namespace velmora
