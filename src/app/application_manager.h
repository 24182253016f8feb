#pragma once
#include <string>

#include "core/json.h"
#include "engine/component.h"

namespace velmora {

// What holds for the whole run of the game, whatever screen is open: the back key, the reload after a long
// pause, what this device is called, and the report of errors.
class ApplicationManager : public Component {
 public:
  // Made by the loading scene; it outlives the scenes.
  static ApplicationManager& Instance();

  void Realod();  // starts the game anew: nothing of the screens, the connection or the player stays

  void OnSignedOut(const Json& refusal);

  const std::string& GetUDID() const { return udid_; }
  std::string GetAdvertisingID();  // "blocked" or "notDetected" while there is none
  static bool IsAppInstalled(const std::string& packageName);

  void QuitCallBack();

  void created() override;
  void started() override;
  void update() override;
  void destroyed() override;
  void appPaused(bool paused) override;
  void appFocused(bool focused) override;

 private:
  void DefaultBack();
  void ShowExitPopup();
  void OnAdvertisingId(const std::string& id, bool trackingEnabled);

  std::string udid_, advertisingId_;
  int64_t pauseMark_ = 0;  // seconds since the start, at the last pause
  bool isTrackingEnabled_ = false;
};

}  // namespace velmora
