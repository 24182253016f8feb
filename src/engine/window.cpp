/*
 * Shows frames that are painted in memory, in a window or off-screen. beginFrame renews canvas and
 * texture when the window's size no longer fits and hands out the painter; present finishes the
 * painting, copies the canvas into the texture and shows it centred on black. Off-screen there is
 * neither renderer nor texture, so present stops after the painting, and the canvas is read
 * through capture or savePng. toUnits leads back from a place in the window to the units that are
 * drawn in.
 */
#include "engine/window.h"

#include <SDL.h>
#include <SDL_image.h>

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <string_view>

#include "core/log.h"
#include "engine/drawing/bitmap.h"

namespace velmora {
namespace {

// Graphics drivers that draw with the processor are slower than SDL's own copying.
bool drawsWithProcessor() {
  using GetString = const unsigned char* (*)(unsigned);
  constexpr unsigned kRenderer = 0x1F01;  // GL_RENDERER
  // Looked up at run time, in the context the new renderer has made current. Without OpenGL there
  // is no name, and the driver counts as hardware.
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const auto* name = getString ? reinterpret_cast<const char*>(getString(kRenderer)) : nullptr;
  const std::string_view renderer = name ? name : "";
  return renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos;
}

SDL_Renderer* chooseRenderer(SDL_Window* window) {
  if (SDL_Renderer* hardware =
          SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC)) {
    if (!drawsWithProcessor()) return hardware;
    SDL_DestroyRenderer(hardware);
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");  // or SDL would take the same driver again
  }
  SDL_Renderer* copying = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
  return copying ? copying : SDL_CreateRenderer(window, -1, 0);  // Wayland takes pictures from drivers only
}

// In phone format, as large as the desktop comfortably allows.
SDL_Point firstSize() {
  SDL_Rect desktop{0, 0, 1280, 1024};
  SDL_GetDisplayUsableBounds(0, &desktop);
  // Never enlarged, and 8% of each side stays free: on 1280 by 1024 the window is at most 1177 by
  // 942.
  const float scale = std::min({1.0f, desktop.h * 0.92f / Window::height, desktop.w * 0.92f / Window::width});
  return {static_cast<int>(Window::width * scale), static_cast<int>(Window::height * scale)};
}

[[noreturn]] void fail(const char* what) {
  throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

}  // namespace

// Frames are drawn in memory and then copied to the window.
struct Window::Parts {
  SDL_Window* window = nullptr;  // none when off-screen
  SDL_Renderer* renderer = nullptr;
  SDL_Texture* texture = nullptr;  // of the canvas' size
  std::unique_ptr<Bitmap> canvas;
  Painter painter;

  ~Parts() {
    // The texture belongs to the renderer and the renderer to the window, so they go in this
    // order.
    if (texture) SDL_DestroyTexture(texture);
    if (renderer) SDL_DestroyRenderer(renderer);
    if (window) SDL_DestroyWindow(window);
  }

  // Where the picture lies in the window, in pixels.
  SDL_Rect place() const {
    if (!window) return {0, 0, canvas->width(), canvas->height()};
    int w = 0, h = 0;
    SDL_GetWindowSizeInPixels(window, &w, &h);
    // The smaller ratio fits the whole picture in. A window twice as wide as needed leaves a
    // quarter of its width on either side. At least one pixel remains, as a bitmap and a scale are
    // made from it.
    const float scale = std::min(w / Window::width, h / Window::height);
    const int across = std::max(1, static_cast<int>(std::lround(Window::width * scale)));
    const int down = std::max(1, static_cast<int>(std::lround(Window::height * scale)));
    return {(w - across) / 2, (h - down) / 2, across, down};
  }
};

Window::Window() : parts_(std::make_unique<Parts>()) {}

bool Window::hasDisplay() {
  // SDL would else draw into memory, or take over a console. SDL_VIDEODRIVER in the environment goes before.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");
  // Where IBus says what keys mean, X11 mustn't compose them before: those for two letters would get lost.
  constexpr const char* kComposeFile = "XCOMPOSEFILE";
  const char* inputMethod = std::getenv("XMODIFIERS");
  // Set only while SDL starts, and only if it was unset, so that removing it restores the
  // environment.
  const bool ibus = inputMethod && std::strstr(inputMethod, "@im=ibus") && !std::getenv(kComposeFile);
  if (ibus) setenv(kComposeFile, "/dev/null", 1);
  const bool shown = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  if (ibus) unsetenv(kComposeFile);
  return shown;
}

Window::Window(const std::string& title) : Window() {
  if (!hasDisplay()) fail("No display");
  const SDL_Point size = firstSize();
  parts_->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                                    size.y, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (parts_->window) parts_->renderer = chooseRenderer(parts_->window);
  // The delegated constructor has finished, so the destructor runs even on this throw and frees
  // what was opened.
  if (!parts_->renderer) fail("Can't open a window");
}

std::unique_ptr<Window> Window::offScreen(float pixelsPerUnit) {
  std::unique_ptr<Window> result(new Window);
  // place() answers with the canvas' own size here, so it never counts as outdated and no texture
  // is asked for.
  result->parts_->canvas = std::make_unique<Bitmap>(static_cast<int>(std::lround(width * pixelsPerUnit)),
                                                    static_cast<int>(std::lround(height * pixelsPerUnit)));
  return result;
}

Window::~Window() = default;

bool Window::outdated() const {
  const SDL_Rect place = parts_->place();
  return !parts_->canvas || place.w != parts_->canvas->width() || place.h != parts_->canvas->height();
}

Painter& Window::beginFrame() {
  if (outdated()) {
    const SDL_Rect place = parts_->place();
    parts_->canvas = std::make_unique<Bitmap>(place.w, place.h);
    // The new canvas holds nothing of the last frame, so all of it has to be drawn.
    parts_->painter.drawAnew();
    if (parts_->texture) SDL_DestroyTexture(parts_->texture);
    parts_->texture = SDL_CreateTexture(parts_->renderer, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING,
                                        place.w, place.h);
    if (!parts_->texture) fail("Can't draw into the window");
  }
  parts_->painter.begin(*parts_->canvas, parts_->canvas->width() / width);
  return parts_->painter;
}

void Window::present() {
  if (parts_->canvas) parts_->painter.finish();
  if (!parts_->texture) return;
  const Bitmap& canvas = *parts_->canvas;
  // Asked again, as the window may have changed since beginFrame; the picture is then stretched
  // for this one frame.
  const SDL_Rect place = parts_->place();
  // Each row is taken as width * 4 bytes, so the bitmap must have no gaps between rows.
  SDL_UpdateTexture(parts_->texture, nullptr, canvas.row(0), canvas.width() * 4);
  SDL_SetRenderDrawColor(parts_->renderer, 0, 0, 0, 255);
  SDL_RenderClear(parts_->renderer);
  SDL_RenderCopy(parts_->renderer, parts_->texture, nullptr, &place);
  SDL_RenderPresent(parts_->renderer);
}

Window::Capture Window::capture() const {
  if (!parts_->canvas) return {};
  parts_->painter.finish();
  const Bitmap& canvas = *parts_->canvas;
  Capture result{canvas.width(), canvas.height(), {}};
  result.rgb.resize(size_t{3} * canvas.width() * canvas.height());
  uint8_t* out = result.rgb.data();
  // Alpha is dropped: 0xff336699 becomes the bytes 33, 66 and 99 in hex.
  for (int y = 0; y < canvas.height(); ++y)
    for (const uint32_t *pixel = canvas.row(y), *end = pixel + canvas.width(); pixel != end; ++pixel)
      for (const int shift : {16, 8, 0}) *out++ = static_cast<uint8_t>(*pixel >> shift);
  return result;
}

bool Window::savePng(const std::filesystem::path& file) const {
  Capture screen = capture();
  // The surface only borrows the bytes, so screen must outlive it; freeing it leaves them alone.
  SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormatFrom(screen.rgb.data(), screen.width, screen.height,
                                                            24, screen.width * 3, SDL_PIXELFORMAT_RGB24);
  const bool saved = picture && IMG_SavePNG(picture, file.c_str()) == 0;
  SDL_FreeSurface(picture);
  if (!saved) Log::error("No picture of the screen in " + file.string() + ": " + SDL_GetError());
  return saved;
}

Vec2 Window::toUnits(float x, float y) const {
  const SDL_Rect place = parts_->place();
  float density = 1;  // pixels for each of the window's points
  if (parts_->window) {
    int points = 1, pixels = 1;
    SDL_GetWindowSize(parts_->window, &points, nullptr);
    SDL_GetWindowSizeInPixels(parts_->window, &pixels, nullptr);
    density = static_cast<float>(pixels) / static_cast<float>(std::max(points, 1));
  }
  // With 800 points for 1600 pixels the density is 2. At a scale of 2 and a border of 40 pixels, x
  // = 100 is pixel 200 and so unit 80. Places on the border give numbers below 0 or beyond the
  // size.
  const float scale = place.w / width;
  return {(x * density - place.x) / scale, (y * density - place.y) / scale};
}

SDL_Window* Window::handle() const { return parts_->window; }

}  // namespace velmora
