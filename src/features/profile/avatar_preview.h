#pragma once
#include <string_view>

#include "content/catalogues.h"
#include "engine/component.h"

namespace velmora {

class AvatarController;

// The avatar on which the player tries parts on before buying them. Stands beside an AvatarController.
class PreviewAvatar : public Component {
 public:
  void ResetToCurrentAvatar();  // the signed-in player's
  // `title` is that of the part's kind, such as "Hair". A picture that isn't here yet changes nothing.
  void ChangeAPart(std::string_view title, const AvatarComponentModel& entry);
  void CloneAvatar(const PreviewAvatar& other);  // shows what the other one shows

 private:
  AvatarController& view() const;
};

}  // namespace velmora
