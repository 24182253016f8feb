#pragma once
#include <memory>

#include "engine/component.h"
#include "model/clan/clan_model.h"

namespace velmora {

// A screen that shows the player's clan, and follows it for as long as it is seen.
class ClanView : public Component {
 public:
  void enabled() override;
  void update() override;
  void disabled() override;

 protected:
  virtual void ShowClan(ClanModel& clan) = 0;  // when the view appears, and after each change
  void refresh();

 private:
  std::shared_ptr<ClanModel> shown_;
};

}  // namespace velmora
