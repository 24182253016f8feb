#pragma once
#include "engine/image.h"

namespace velmora {

// An arrow that fades out and in, without end, to show where a game begins.
class UserTurnGameAnimation : public Component {
 public:
  Ref<Image> arrowImage;
  void started() override;
  static void describe(Describe& t);
};

}  // namespace velmora
