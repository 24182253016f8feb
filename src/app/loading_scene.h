#pragma once
#include "app/new_update_controller.h"
#include "app/register_login.h"
#include "core/json.h"
#include "engine/image.h"
#include "engine/label.h"
#include "net/form.h"

namespace velmora {

// The first screen of every start: prepares what holds for the whole run, loads the signed-in player behind a
// loading bar and opens the main scene, or the registration when nobody has signed in.
class LoadingScene : public Component {
 public:
  Ref<RegisterLoginScript> registerLoginScript;
  Ref<Image> foregroundImage, progressBar;
  Ref<Label> progressBarPercent, tipsText;
  Ref<NewUpdateController> newUpdateController;

  void ApplyTallScreenForeground();  // where the usual picture would be stretched

  void started() override;
  static void describe(Describe& t);

 private:
  void configure();
  void prepareFirstRun();
  bool hasOtherEdition() const;

  Routine RunLoading();
  Routine PreloadMainScene();
  void begin();
  void loadPlayer();
  void showProgress();
  bool IsLoadSettled();
  void OnPlayerLoaded(const Json& reply);
  void OnPlayerLoadFailed(const Json& reply);
  void RetryLoad();
  void SignOut();
  void OpenRegistration();

  void LogLoadingFinish(const std::string& failReason = "");

  int progress_ = 0;
  bool isUserLoggedIn_ = true;
  bool skipLoadWait_ = false;  // nothing to wait for halfway
  bool loadFailed_ = false;    // until it is tried again
  bool playerLoaded_ = false;
  Json loadFailure_;
};

}  // namespace velmora
