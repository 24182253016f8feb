#pragma once
#include "engine/label.h"

namespace velmora {

// What a tournament is, and from which level on one may play.
class MinimumRequiredLevelPopupController : public Component {
 public:
  Ref<Label> _titleText, _ninePersonText, _timeImportantText, _manyAwardsText;
  Ref<Label> _leagueOpenOnLevelText, _requiredLevelText;

  void started() override;
  static void describe(Describe& t);
};

}  // namespace velmora
