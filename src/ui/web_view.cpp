/*
 * Shows a web page in the one native view that every page shares, below a toolbar window. Open
 * prepares the address, closes the page before, hooks the new one to the view and only then loads.
 * From there the view's events either go straight to the caller's callbacks or pass through this
 * class first, which counts pages for the way back and catches addresses with the game's own link
 * scheme. Close undoes what Open did to the button and the view.
 */
#include "ui/web_view.h"

#include <random>

#include "core/localization.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "platform/links.h"
#include "ui/deep_link_manager.h"
#include "ui/popup_view.h"

namespace velmora {

static const Registered<WebView> type("WebView");

namespace {

// What a page reports, such as a payment, must arrive also when the screen that opened it is gone.
WebPageOptions pinned(const WebPageOptions& given) {
  return {given.clickedButton,
          given.OnBackCallback.pinned(),
          given.OnStartedCallback.pinned(),
          given.OnLoadedCallback.pinned(),
          given.OnHookedCallback.pinned(),
          given.OnErrorCallback.pinned(),
          given.isWebviewBackActive};
}

}  // namespace

WebView* WebView::Open(const std::string& url, const WebPageOptions& options) {
  std::string address = url;
  replaceAll(address, " ", "%20");
  address = AddCacheBust(address);
  const bool isWeb = address.starts_with("http");

  auto* view = NativeWebView::Instance();
  if (!view) {
    if (isWeb) Links::openOutside(address);
    // No page will be left here, so the back callback goes to the notice instead.
    tell("Attention", Localization::GetText("Page_In_Browser"), options.OnBackCallback);
    return nullptr;
  }
  // Must come before the new page is hooked up: Close clears callbacks on the shared view, blanks
  // it and hides it, which would otherwise hit the new page.
  if (auto* before = Stage::get().find<WebView>()) before->Close();

  auto& page = SystemWindow::open<WebView>("web_view_toolbar");
  page.options_ = pinned(options);
  page.sharedView_ = view;
  page.SetWebviewCallbacks();
  if (page.options_.clickedButton) page.options_.clickedButton->setInteractable(false);
  view->setMargins(0, page.toolbar->height(), 0, 0);
  view->setVisible(true);
  if (isWeb) view->load(address);
  return &page;
}

// Pages are changed often, and caches on the way would keep old ones.
std::string WebView::AddCacheBust(const std::string& url) {
  // std::to_string gives six decimals, so "a?b=1" becomes "a?b=1&cachebust=" and a number like
  // 0.123456.
  std::mt19937 random(static_cast<unsigned>(Utils::LocalNowSeconds() % 60));
  const double fraction = std::uniform_real_distribution<>(0, 1)(random);
  return url + (url.find('?') == url.npos ? "?" : "&") + "cachebust=" + std::to_string(fraction);
}

void WebView::SetWebviewCallbacks() {
  sharedView_->onStarted = options_.OnStartedCallback;
  sharedView_->onLoaded = {this, &WebView::OnLoaded};
  sharedView_->onHooked = options_.OnHookedCallback;
  sharedView_->onError = options_.OnErrorCallback;
  sharedView_->onBack = {this, &WebView::OnBackPressed};
  // Pages that are shown again on the way back say so too.
  sharedView_->onMessage = {this, [](WebView& page, const std::string& message) {
                              if (message.find("OnPageShow") != message.npos) ++page.loadedPagesCount_;
                            }};
}

void WebView::OnLoaded(const std::string& address) {
  // The caller hears of the address first, also when it is a deep link. The page is closed before
  // the link is followed.
  options_.OnLoadedCallback(address);
  if (!address.starts_with(NativeWebView::linkScheme)) return;
  Close();
  DeepLinkManager::onDeepLinkActivated(address);
}

void WebView::OnBackPressed() {
  // After pages A and B the count is 2: going back makes it 0, and A, shown again, makes it 1. The
  // next press then leaves.
  if (loadedPagesCount_ > 1 && options_.isWebviewBackActive && sharedView_->canGoBack()) {
    sharedView_->goBack();
    loadedPagesCount_ -= 2;  // the page that comes back counts itself
    return;
  }
  Leave();
}

void WebView::Leave() {
  // Only this path calls OnBackCallback. Close alone doesn't, so a page that gives way to another
  // or to a deep link reports no return.
  options_.OnBackCallback();
  Close();
}

void WebView::Close() {
  if (!alive()) return;
  if (options_.clickedButton) options_.clickedButton->setInteractable(true);
  if (sharedView_) {
    // Cleared before the blank page is loaded, so that its events don't reach the caller of the
    // page that is closing.
    sharedView_->onStarted = sharedView_->onLoaded = sharedView_->onHooked = sharedView_->onError = {};
    sharedView_->run("window.location = 'about:blank';");  // or the next page would begin with this one
    sharedView_->setVisible(false);
  }
  SystemWindow::Close();
}

void WebView::describe(Describe& t) { t.members<&WebView::toolbar>().handlers<&WebView::OnBackPressed>(); }

}  // namespace velmora
