/*
 * Shows how a set of games ended, as texts on labels and as a pie cut from copies of one wedge.
 * Setup writes the labels and rebuilds the pie from the same percentages. AddCounts works on the
 * texts already in the name labels, so a second call would append a second number.
 */
#include "features/profile/game_results.h"

#include <cmath>

#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "ui/hierarchy_utils.h"

namespace velmora {

static const Registered<GameResults> type("GameResults");

// Rounds to whole tenths before splitting: 33.46 becomes 335 and reads 33.5, while 49.98 becomes
// 500 and reads 50.
std::string withTenths(double number) {
  const int64_t tenths = std::llround(number * 10);
  std::string text = std::to_string(tenths / 10);
  // A point would look like the zero of the other languages.
  const char* sign = Localization::IsLeftToRight() ? "." : "٫";
  return tenths % 10 ? text + sign + std::to_string(tenths % 10) : text;
}

// The sign stands where the language wants it.
static std::string shareText(double percent) {
  // Formats 0 and swaps that digit for the number. Without a plain '0' in the text, replace would
  // throw.
  std::string text = Utils::FormatPercent(0);
  return text.replace(text.find('0'), 1, withTenths(percent));
}

void GameResults::Setup(int games, const Shares& percent) {
  gamesPlayed->setText(std::to_string(games));
  for (size_t i = 0; i < percent.size(); ++i) shares[i]->setText(shareText(percent[i]));
  DrawPieChart(percent);
}

void GameResults::AddCounts(const std::array<int, 3>& counts) {
  for (size_t i = 0; i < counts.size(); ++i)
    names[i]->setText(names[i]->text() + ": " + std::to_string(counts[i]));
}

void GameResults::DrawPieChart(const Shares& percent) {
  HierarchyUtils::DestroyChildren(*chartCycle);
  float angle = 0;
  for (size_t i = 0; i < percent.size(); ++i) {
    auto& wedge = HierarchyUtils::Duplicate(pieChartWedge->node(), *chartCycle).need<Image>();
    wedge.setColor(chartColors.at(i));
    wedge.setFill(static_cast<float>(percent[i] / 100));
    wedge.node().setTurn(angle);
    // The next wedge starts where this one ends: shares of 50, 30 and 20 are turned by 0, -180 and
    // -288 degrees.
    angle -= wedge.fill() * 360;
  }
}

void GameResults::describe(Describe& t) {
  using G = GameResults;
  t.members<&G::pieChartWedge, &G::chartCycle, &G::chartColors, &G::names, &G::shares, &G::gamesPlayed>();
}

}  // namespace velmora
