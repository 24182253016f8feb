#pragma once
#include <string>

#include "engine/label.h"
#include "ui/tutorial.h"

namespace velmora {

// The bubble that explains a step. Directions are those of a screen that is read from right to left.
class GuideView : public Component {
 public:
  Ref<Node> guideBkg, arrow;
  Ref<Label> guideTitle, guideMessage;

  void SetTitle(const std::string& text);  // an empty one isn't shown, nor an empty message
  void SetMessage(const std::string& text);
  void CreateGuide(const std::string& title, const std::string& message, ArrowDirection arrowDirection);
  // Beside its parent, on the screen as a whole; the arrow still points at the parent.
  void PlaceBeside(GuideDirection direction);
  static void describe(Describe& t);
};

}  // namespace velmora
