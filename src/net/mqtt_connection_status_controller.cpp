/*
 * Asks for the state of the connection in each frame and repaints the label only when it differs
 * from the last one shown.
 */
#include "net/mqtt_connection_status_controller.h"

#include "engine/describe.h"
#include "engine/stage.h"

namespace velmora {

static const Registered<MqttConnectionStatusController> type("MqttConnectionStatusController");

void MqttConnectionStatusController::describe(Describe& t) {
  t.members<&MqttConnectionStatusController::statusText, &MqttConnectionStatusController::removed>();
}

void MqttConnectionStatusController::created() {
  if (removed) node().destroy();
}

void MqttConnectionStatusController::started() {
  mqtt_ = Stage::get().find<Mqtt>();
  // Painted without comparing: wasConnected_ starts as false, so update() alone would never paint
  // the first red. Without an Mqtt it is red too.
  show(mqtt_ && mqtt_->IsConnected());
}

void MqttConnectionStatusController::update() {
  bool connected = mqtt_ && mqtt_->IsConnected();
  if (connected != wasConnected_) show(connected);
}

void MqttConnectionStatusController::show(bool connected) {
  wasConnected_ = connected;
  statusText->setColor(connected ? Color::fromBytes(0, 255, 0) : Color::fromBytes(255, 0, 0));
}

}  // namespace velmora
