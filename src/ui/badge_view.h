#pragma once
#include <string>

#include "engine/label.h"

namespace velmora {

// The red counter on an icon or a tab; seen only while there is something to count.
class BadgeView : public Component {
 public:
  Ref<Label> count;
  int BADGE_TEXT_LIMIT = 100;  // from here on it says "+99"

  void ShowBadge(int value);  // 0 hides it
  void HideBadge();
  std::string FormatCount(int value) const;
  static void describe(Describe& t);
};

}  // namespace velmora
