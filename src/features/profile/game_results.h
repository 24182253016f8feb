#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// How the games of a player or a clan ended: a pie with a wedge for those won, lost and tied, and a line for
// each beside it.
class GameResults : public Component {
 public:
  Ref<Image> pieChartWedge;        // template
  Ref<Node> chartCycle;            // holds the wedges
  std::vector<Color> chartColors;  // won, lost, tied, as all that follows
  std::vector<Ref<Label>> names, shares;
  Ref<Label> gamesPlayed;

  using Shares = std::array<double, 3>;
  void Setup(int games, const Shares& percent);
  void AddCounts(const std::array<int, 3>& counts);  // to the lines

  static void describe(Describe& t);

 private:
  void DrawPieChart(const Shares& percent);
};

std::string withTenths(double number);  // 50 or 33.5

}  // namespace velmora
