// velmora-web: shows web pages inside the game's window, in a process of its own. The game writes what to do,
// and reads what happened, one JSON object a line:
//
//   {"do":"start","window":<X11 window>,"linkScheme":"xeldp","pageScript":"...","errorPage":"<html>...",
//    "authority":"ca.pem"}
//   {"do":"place","x":0,"y":90,"width":540,"height":870}     {"do":"show","visible":true}
//   {"do":"load","address":"https://..."}    {"do":"run","script":"..."}    {"do":"back"}
//
//   {"event":"started","text":"https://...","canGoBack":false}
//
// The other events are "loaded", "hooked", "error", "message" and, when the player presses Escape, "back".
// Blank pages are none. The error page stands in the place of the one that failed: the way back leads from it
// to the page before, but it is neither started nor loaded.
//
// A page reaches the game by links of that scheme alone. They are never loaded, only reported. The page
// script runs in each page, out of reach of the page's own scripts, and only what it sends to
// webkit.messageHandlers.game comes as "message".

#include <cmath>
#include <iostream>
#include <memory>
#include <string>
#include <utility>

#include "core/json.h"

// After the game's own headers: X11 defines words such as Bool as macros.
#include <gdk/gdkx.h>
#include <gtk/gtk.h>
#include <webkit2/webkit2.h>

namespace velmora {
namespace {

constexpr const char* kWorld = "game";  // of the page script
constexpr const char* kBlank = "about:blank";
constexpr const char* kDrawn = "drawn";  // the message of a page that can be seen
// Some frames later, since the window shows them with a delay.
constexpr const char* kDrawnScript =
    "let frames = 6; const next = () => --frames ? requestAnimationFrame(next) : "
    "webkit.messageHandlers.game.postMessage('drawn'); next()";
constexpr int kAside = 20'000;  // pixels, where the game's window ends long before

constexpr double kTremble = 8;  // pixels that a still finger may move

struct FreeEvent {
  void operator()(GdkEvent* event) const { gdk_event_free(event); }
};
using Event = std::unique_ptr<GdkEvent, FreeEvent>;

std::string textOf(const char* text) { return text ? text : ""; }

class Browser {
 public:
  void start(const Json& order) {
    linkScheme_ = order["linkScheme"].toText("") + ":";
    errorPage_ = order["errorPage"].toText("");
    if (const auto file = order["authority"].toText(""); !file.empty())
      authority_ = g_tls_certificate_new_from_file(file.c_str(), nullptr);

    WebKitWebContext* context = webkit_web_context_new_ephemeral();
    g_signal_connect(
        context, "download-started",
        G_CALLBACK(+[](WebKitWebContext*, WebKitDownload* download) { webkit_download_cancel(download); }),
        nullptr);
    WebKitUserContentManager* content = webkit_user_content_manager_new();
    webkit_user_content_manager_register_script_message_handler_in_world(content, "game", kWorld);
    g_signal_connect(content, "script-message-received::game", G_CALLBACK(&Browser::message), this);
    const auto add = [&](const std::string& script, WebKitUserScriptInjectionTime when) {
      webkit_user_content_manager_add_script(
          content, webkit_user_script_new_for_world(script.c_str(), WEBKIT_USER_CONTENT_INJECT_TOP_FRAME,
                                                    when, kWorld, nullptr, nullptr));
    };
    add(order["pageScript"].toText(""), WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_START);
    add(kDrawnScript, WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_END);

    view_ = WEBKIT_WEB_VIEW(
        g_object_new(WEBKIT_TYPE_WEB_VIEW, "web-context", context, "user-content-manager", content, nullptr));
    g_signal_connect(view_, "load-changed", G_CALLBACK(&Browser::loadChanged), this);
    g_signal_connect(view_, "load-failed", G_CALLBACK(&Browser::loadFailed), this);
    g_signal_connect(view_, "load-failed-with-tls-errors", G_CALLBACK(&Browser::certificateFailed), this);
    g_signal_connect(view_, "decide-policy", G_CALLBACK(&Browser::decidePolicy), this);
    g_signal_connect(view_, "run-file-chooser", G_CALLBACK(+[] { return TRUE; }), nullptr);
    g_signal_connect(view_, "context-menu", G_CALLBACK(+[] { return TRUE; }), nullptr);
    g_signal_connect(view_, "button-press-event", G_CALLBACK(&Browser::pressed), this);
    g_signal_connect(view_, "motion-notify-event", G_CALLBACK(&Browser::moved), this);
    g_signal_connect(view_, "button-release-event", G_CALLBACK(&Browser::released), this);
    g_signal_connect(view_, "key-press-event", G_CALLBACK(&Browser::keyPressed), this);

    // Without a window manager's frame, as a child of the game's window.
    window_ = gtk_window_new(GTK_WINDOW_POPUP);
    gtk_container_add(GTK_CONTAINER(window_), GTK_WIDGET(view_));
    gtk_widget_show(GTK_WIDGET(view_));
    gtk_widget_realize(window_);
    if (const auto parent = static_cast<Window>(order["window"].toInt64(0)))
      XReparentWindow(display(), xWindow(), parent, 0, 0);
  }

  void obey(const Json& order) {
    const std::string what = order["do"].toText("");
    if (what == "start") return start(order);
    if (!view_) return;
    if (what == "place") {
      x_ = order["x"].toInt(0);
      y_ = order["y"].toInt(0);
      gtk_window_resize(GTK_WINDOW(window_), order["width"].toInt(1), order["height"].toInt(1));
      place();
    }
    if (what == "show") {
      drawn_ = false;
      place();
      gtk_widget_set_visible(window_, order["visible"].toBool(false));
    }
    if (what == "load") webkit_web_view_load_uri(view_, order["address"].toText("").c_str());
    if (what == "back") webkit_web_view_go_back(view_);
    if (what == "run")
      webkit_web_view_evaluate_javascript(view_, order["script"].toText("").c_str(), -1, nullptr, nullptr,
                                          nullptr, nullptr, nullptr);
  }

 private:
  static Display* display() { return gdk_x11_get_default_xdisplay(); }
  Window xWindow() const { return GDK_WINDOW_XID(gtk_widget_get_window(window_)); }

  // Until there is something to see, the view waits beside the game's window: it would be a white area, and a
  // hidden one draws nothing.
  void place() { gtk_window_move(GTK_WINDOW(window_), drawn_ ? x_ : kAside, y_); }

  void tell(const char* event, const std::string& text) const {
    if (textOf(webkit_web_view_get_uri(view_)).starts_with("about:") && std::string_view(event) != "error")
      return;
    std::cout << Json::object({{"event", event},
                               {"text", text},
                               {"canGoBack", static_cast<bool>(webkit_web_view_can_go_back(view_))}})
                     .dump()
              << std::endl;
  }

  static void message(WebKitUserContentManager*, WebKitJavascriptResult* result, Browser* self) {
    if (textOf(webkit_web_view_get_uri(self->view_)).starts_with(kBlank)) return;
    char* given = jsc_value_to_string(webkit_javascript_result_get_js_value(result));
    const std::string text = textOf(given);
    g_free(given);
    if (text != kDrawn) return self->tell("message", text);
    self->drawn_ = true;
    self->place();
  }

  static void loadChanged(WebKitWebView* view, WebKitLoadEvent event, Browser* self) {
    const std::string address = textOf(webkit_web_view_get_uri(view));
    if (address.starts_with(kBlank)) return;
    if (event == WEBKIT_LOAD_STARTED) self->failed_ = std::exchange(self->errorPageComes_, false);
    if (event == WEBKIT_LOAD_COMMITTED && !self->failed_) self->tell("started", address);
    if (event == WEBKIT_LOAD_FINISHED && !self->failed_) self->tell("loaded", address);
  }

  static gboolean loadFailed(WebKitWebView*, WebKitLoadEvent, const char* address, GError* error,
                             Browser* self) {
    const bool refused = g_error_matches(error, WEBKIT_POLICY_ERROR,
                                         WEBKIT_POLICY_ERROR_FRAME_LOAD_INTERRUPTED_BY_POLICY_CHANGE) ||
                         g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED);
    self->failed_ = true;
    if (refused) return TRUE;
    self->tell("error", error->message);
    self->errorPageComes_ = true;
    webkit_web_view_load_alternate_html(self->view_, self->errorPage_.c_str(), address, nullptr);
    return TRUE;
  }

  // The installation may trust one more authority than the system does.
  static gboolean certificateFailed(WebKitWebView* view, const char* address, GTlsCertificate* certificate,
                                    GTlsCertificateFlags, Browser* self) {
    self->failed_ = true;
    GUri* uri = g_uri_parse(address, G_URI_FLAGS_NONE, nullptr);
    if (!uri) return FALSE;
    const std::string host = textOf(g_uri_get_host(uri));
    g_uri_unref(uri);
    GSocketConnectable* identity = g_network_address_new(host.c_str(), 443);
    const bool trusted =
        self->authority_ && g_tls_certificate_verify(certificate, identity, self->authority_) == 0;
    g_object_unref(identity);
    if (!trusted) return FALSE;
    webkit_web_context_allow_tls_certificate_for_host(webkit_web_view_get_context(view), certificate,
                                                      host.c_str());
    webkit_web_view_load_uri(view, address);
    return TRUE;
  }

  static gboolean decidePolicy(WebKitWebView* view, WebKitPolicyDecision* decision,
                               WebKitPolicyDecisionType type, Browser* self) {
    if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) return FALSE;
    auto* action =
        webkit_navigation_policy_decision_get_navigation_action(WEBKIT_NAVIGATION_POLICY_DECISION(decision));
    const std::string address =
        textOf(webkit_uri_request_get_uri(webkit_navigation_action_get_request(action)));
    const bool own = address.starts_with(self->linkScheme_);
    const bool web =
        address.starts_with("http:") || address.starts_with("https:") || address.starts_with(kBlank);
    if (own) {
      self->tell("hooked", address);
      self->tell("loaded", address);
    }
    if (web && type == WEBKIT_POLICY_DECISION_TYPE_NAVIGATION_ACTION) return FALSE;
    if (web) webkit_web_view_load_uri(view, address.c_str());  // a new window takes the place of the old one
    webkit_policy_decision_ignore(decision);
    return TRUE;
  }

  // The key that goes back everywhere in the game.
  static gboolean keyPressed(GtkWidget*, GdkEventKey* event, Browser* self) {
    if (event->keyval == GDK_KEY_Escape) self->tell("back", "");
    return event->keyval == GDK_KEY_Escape;
  }

  // A finger taps or scrolls, where a mouse would mark text: the page hears of a press only when it has ended
  // where it began.
  static gboolean pressed(GtkWidget*, GdkEvent* event, Browser* self) {
    if (self->taps_ || event->button.button != GDK_BUTTON_PRIMARY) return FALSE;
    XSetInputFocus(display(), self->xWindow(), RevertToParent, CurrentTime);
    if (event->type != GDK_BUTTON_PRESS) return TRUE;  // a double click is also told as two presses
    self->press_.reset(gdk_event_copy(event));
    self->fingerX_ = event->button.x;
    self->fingerY_ = event->button.y;
    self->scrolls_ = false;
    return TRUE;
  }

  // How far WebKit scrolls a view of that size.
  static double wheelStep(int size) { return std::pow(size, 2.0 / 3); }

  static gboolean moved(GtkWidget* view, GdkEvent* event, Browser* self) {
    if (!self->press_) return FALSE;
    const double x = event->motion.x - self->fingerX_, y = event->motion.y - self->fingerY_;
    self->scrolls_ = self->scrolls_ || std::hypot(x, y) > kTremble;
    if (!self->scrolls_) return TRUE;
    self->fingerX_ = event->motion.x;
    self->fingerY_ = event->motion.y;
    const Event wheel(gdk_event_new(GDK_SCROLL));
    gdk_event_set_device(wheel.get(), gdk_event_get_device(event));
    GdkEventScroll& scroll = wheel->scroll;
    const GdkEventButton& press = self->press_->button;
    scroll.window = GDK_WINDOW(g_object_ref(press.window));
    scroll.time = event->motion.time;
    scroll.x = press.x;
    scroll.y = press.y;
    scroll.direction = GDK_SCROLL_SMOOTH;
    scroll.delta_x = -x / wheelStep(gtk_widget_get_allocated_width(view));
    scroll.delta_y = -y / wheelStep(gtk_widget_get_allocated_height(view));
    gtk_widget_event(view, wheel.get());
    return TRUE;
  }

  static gboolean released(GtkWidget* view, GdkEvent* event, Browser* self) {
    if (!self->press_ || event->button.button != GDK_BUTTON_PRIMARY) return FALSE;
    const Event press = std::move(self->press_);
    if (self->scrolls_) return TRUE;
    self->taps_ = true;
    gtk_widget_event(view, press.get());
    self->taps_ = false;
    return FALSE;
  }

  std::string linkScheme_, errorPage_;
  GTlsCertificate* authority_ = nullptr;
  WebKitWebView* view_ = nullptr;
  GtkWidget* window_ = nullptr;
  int x_ = 0, y_ = 0;
  bool drawn_ = false;  // a page, since the view was shown
  bool failed_ = false, errorPageComes_ = false;
  Event press_;  // of the finger that is down
  double fingerX_ = 0, fingerY_ = 0;
  bool scrolls_ = false, taps_ = false;
};

// The game is gone when its end of the pipe is.
gboolean read(GIOChannel* channel, GIOCondition, gpointer browser) {
  char* line = nullptr;
  const GIOStatus status = g_io_channel_read_line(channel, &line, nullptr, nullptr, nullptr);
  if (line) {
    if (const auto order = Json::parse(line)) static_cast<Browser*>(browser)->obey(*order);
    g_free(line);
  }
  if (status == G_IO_STATUS_NORMAL || status == G_IO_STATUS_AGAIN) return TRUE;
  gtk_main_quit();
  return FALSE;
}

}  // namespace
}  // namespace velmora

int main(int count, char** words) {
  gdk_set_allowed_backends("x11");
  setenv("GDK_SCALE", "1", 1);  // the game counts in pixels
  // The server on this machine is asked directly, and so is what the player has excepted.
  const char* direct = getenv("no_proxy");
  if (!direct) direct = getenv("NO_PROXY");
  setenv("no_proxy", ("localhost,127.0.0.1," + velmora::textOf(direct)).c_str(), 1);
  if (!gtk_init_check(&count, &words)) return 1;
  gdk_screen_set_resolution(gdk_screen_get_default(), 96);  // in pixels also where letters are enlarged
  static velmora::Browser browser;
  GIOChannel* orders = g_io_channel_unix_new(0);
  g_io_add_watch(orders, static_cast<GIOCondition>(G_IO_IN | G_IO_HUP), velmora::read, &browser);
  gtk_main();
  return 0;
}
