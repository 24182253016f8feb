#pragma once
#include "engine/component.h"

namespace velmora {

// Screens are laid out for reading from right to left. In a left-to-right language this turns over all that
// lies below its node: places, texts, rows and the way in which bars fill. One screen may place another that
// does the same, and what must keep its sides says so: <MirrorForLtr keepSides="true"/>.
class MirrorForLtr : public Component {
 public:
  void created() override;
  static void describe(Describe& t);

 private:
  bool keepSides() const { return keepSides_; }
  void setKeepSides(bool keep) { keepSides_ = keep; }

  bool keepSides_ = false;  // or they are turned over already
};

}  // namespace velmora
