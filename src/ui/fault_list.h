#pragma once
#include <string>

#include "core/localization.h"

namespace velmora {

// All that is wrong with what a player has typed, a line for each.
class FaultList {
 public:
  void check(bool isFault, const char* key, Localization::Values values = {}) {
    if (isFault) text_ += (text_.empty() ? "" : "\n") + Localization::GetText(key, values);
  }
  const std::string& text() const { return text_; }  // empty when nothing is

 private:
  std::string text_;
};

}  // namespace velmora
