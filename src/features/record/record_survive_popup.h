#pragma once
#include <memory>

#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// Offers one more chance for coins, for a few seconds. The first decision counts; whoever closes it
// otherwise, or lets it pass, has declined.
class RecordSurvivePopup : public Component {
 public:
  Ref<Label> surviveCost;
  Ref<Image> timerBar;

  static void Open(int cost, int milliseconds, const Callback<bool>& onDecision);

  void Survive() { decide(true); }
  void Cansel() { decide(false); }

  void update() override;
  static void describe(Describe& t);

 private:
  void decide(bool survive);

  float surviveTime_ = 0, remainingTime_ = 0;  // seconds
  // Empty once it has been made.
  std::shared_ptr<Callback<bool>> onDecision_ = std::make_shared<Callback<bool>>();
};

}  // namespace velmora
