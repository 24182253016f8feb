#pragma once
#include <vector>

#include "engine/component.h"

namespace velmora {

class Node;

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

// The same for the parts of a list cell or page, one call each time that they are set up anew from their
// template. Does nothing in a right-to-left language.
namespace Localization {
// The texts of the children change sides only with a root.
void MirrorLayoutForLtr(Node* root, const std::vector<Node*>& children = {}, bool skip = false);
void MirrorTextAlignment(Node* target);
}  // namespace Localization

}  // namespace velmora
