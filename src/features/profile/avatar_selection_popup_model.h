#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/catalogues.h"

namespace velmora {

// One list of the avatar shop, such as all hair. Its title is its identity: lists are looked for by it.
struct AvatarSelectionPopupModel {
  std::vector<std::shared_ptr<AvatarComponentModel>> Entities;
  std::string Title;

  bool operator==(const AvatarSelectionPopupModel& other) const { return Title == other.Title; }
  bool operator==(std::string_view title) const { return Title == title; }
};

}  // namespace velmora
