#pragma once
#include <array>

#include "core/json.h"
#include "engine/component.h"

namespace velmora {

// The avatar shop's sale. What is off is written into the catalogue, so every list, price and sum knows it.
class AvatarSalesManager : public Component {
 public:
  std::array<Ref<Node>, 5>
      salesBanners;  // of eyes, hair, faces, mouths and specials; each says how much is off at most

  // Forgets the last sale and asks for the present one, if there is any. `done` runs when prices have
  // changed.
  void LoadAvatarsData(Action done);

  static void describe(Describe& t);

 private:
  void Forget();
  void OnAvatarSalesLoaded(const Json& sales);
};

}  // namespace velmora
