#pragma once
#include "config/server_flags.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// What one of the first places of a tournament wins.
class TournamentPrize : public Component {
 public:
  Ref<Image> medal;
  Ref<Label> title, coins, experience;

  void Setup(const TournamentAward& award, size_t place);  // from 0
  static void describe(Describe& t);
};

// All of them, one below the other: the same wherever the game explains them.
class TournamentPrizes : public Component {
 public:
  Ref<Node> cell;  // template with a TournamentPrize

  void started() override;
  static void describe(Describe& t);
};

}  // namespace velmora
