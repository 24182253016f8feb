#pragma once
#include "engine/label.h"

namespace velmora {

// The rules of tournaments, for the popup behind a question mark.
class TournamentInfo : public Component {
 public:
  Ref<Label> firstGuideText;

  void started() override;
  static void describe(Describe& t);
};

}  // namespace velmora
