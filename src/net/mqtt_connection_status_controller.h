#pragma once
#include "engine/component.h"
#include "engine/label.h"
#include "net/mqtt.h"

namespace velmora {

// Colours a label by the state of the real-time connection: green or red. Players have no use for it, so it
// takes its node away as soon as it is made; a scene that sets removed='false' keeps it.
class MqttConnectionStatusController : public Component {
 public:
  Ref<Label> statusText;
  bool removed = true;

  void created() override;
  void started() override;
  void update() override;
  static void describe(Describe& t);

 private:
  void show(bool connected);

  Ref<Mqtt> mqtt_;
  bool wasConnected_ = false;
};

}  // namespace velmora
