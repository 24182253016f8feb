#pragma once
#include <string>

#include "engine/controls/button.h"
#include "platform/system_window.h"
#include "platform/web_view.h"

namespace velmora {

struct WebPageOptions {
  Ref<Button> clickedButton;  // does nothing while the page is open
  Action OnBackCallback;      // when the player has left the page
  // They get the page's address, the last one what went wrong. Close() may be called in them.
  NativeWebView::PageEvent OnStartedCallback, OnLoadedCallback, OnHookedCallback, OnErrorCallback;
  bool isWebviewBackActive = true;  // otherwise the way back leads out at once
};

// A web page over the game, below a bar with the way back. The back button and key walk through the visited
// pages first.
//
//   WebView::Open(AppConstants::privacyPolicyUrl, {.clickedButton = button});
class WebView : public SystemWindow {
 public:
  Ref<Node> toolbar;

  // None when this computer can't show pages inside the game: then the system's browser does, and the player
  // is told.
  static WebView* Open(const std::string& url, const WebPageOptions& options = {});
  static std::string AddCacheBust(const std::string& url);

  void OnBackPressed();
  void Leave();  // as by the way back from its first page
  void Close() override;

  void back() override { OnBackPressed(); }
  static void describe(Describe& t);

 private:
  void SetWebviewCallbacks();
  void OnLoaded(const std::string& address);

  WebPageOptions options_;
  Ref<NativeWebView> sharedView_;
  int loadedPagesCount_ = 0;
};

}  // namespace velmora
