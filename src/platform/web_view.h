#pragma once
#include <memory>
#include <string>

#include "core/json.h"
#include "engine/action.h"
#include "engine/component.h"

namespace velmora {

class HelperProcess;

// The phone's web view: one page over the game's window. On a desktop the program velmora-web draws it, which
// is built only where WebKit is installed. Events come on the main thread.
class NativeWebView : public Component {
 public:
  using PageEvent = Callback<const std::string&>;

  // The one view, made when it is first needed. None when pages can't be shown inside the game.
  static NativeWebView* Instance();

  PageEvent onStarted, onLoaded,
      onHooked;         // the page's address; a link of the game's own scheme is hooked and loaded
  PageEvent onError;    // what went wrong
  PageEvent onMessage;  // from the page script
  Action onBack;        // Escape, pressed in the page, or its program has ended

  // Runs at the start of every page. It sends texts with webkit.messageHandlers.game.postMessage.
  static constexpr const char* pageScript =
      "addEventListener('pageshow', () => webkit.messageHandlers.game.postMessage('OnPageShow:url: ' + "
      "location.href))";
  static constexpr const char* linkScheme = "xeldp";

  void setMargins(float left, float top, float right, float bottom);  // in units of the screen
  void setVisible(bool visible);
  void load(const std::string& address);
  void run(const std::string& script);
  bool canGoBack() const { return canGoBack_; }
  void goBack();

  void update() override;

 private:
  bool begin();
  void hear(const Json& event);
  void place();

  void send(const char* what, Json::Member detail);

  std::shared_ptr<HelperProcess> process_;
  float left_ = 0, top_ = 0, right_ = 0, bottom_ = 0;
  bool visible_ = false, canGoBack_ = false;
  Json placed_;  // the last order of that kind
};

}  // namespace velmora
