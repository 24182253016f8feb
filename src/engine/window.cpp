#include "engine/window.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/log.h"
#include "engine/pixels.h"

namespace velmora {
namespace {

// A driver that draws with the processor is slower than SDL's own software renderer.
bool drawsWithProcessor() {
  using GetString = const unsigned char* (*)(unsigned);
  constexpr unsigned kRenderer = 0x1F01;  // GL_RENDERER
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const auto* name = getString ? reinterpret_cast<const char*>(getString(kRenderer)) : nullptr;
  const std::string_view renderer = name ? name : "";
  return renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos ||
         renderer.find("SwiftShader") != renderer.npos;
}

SDL_Renderer* chooseRenderer(SDL_Window* window) {
  if (SDL_Renderer* hardware =
          SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC)) {
    if (!drawsWithProcessor()) return hardware;
    SDL_DestroyRenderer(hardware);
  }
  return SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
}

// In phone format, as large as the desktop comfortably allows.
SDL_Point firstSize() {
  SDL_Rect desktop{0, 0, 1280, 1024};
  SDL_GetDisplayUsableBounds(0, &desktop);
  const float scale = std::min({1.0f, desktop.h * 0.92f / Window::height, desktop.w * 0.92f / Window::width});
  return {static_cast<int>(Window::width * scale), static_cast<int>(Window::height * scale)};
}

}  // namespace

// Frames are drawn into a canvas that keeps them: bars, covered windows and captures need no drawing of their
// own.
struct Window::Parts {
  SDL_Window* window = nullptr;  // none when off-screen
  SurfacePtr memory;             // the canvas of an off-screen window
  SDL_Renderer* renderer = nullptr;
  SDL_Texture* canvas = nullptr;  // the canvas of the others
  std::unique_ptr<Painter> painter;
  SDL_Rect place{0, 0, 0, 0};  // of the canvas in the window, in pixels

  ~Parts() {
    painter.reset();
    if (canvas) SDL_DestroyTexture(canvas);
    if (renderer) SDL_DestroyRenderer(renderer);
    if (window) SDL_DestroyWindow(window);
  }

  SDL_Rect fitting() const {
    if (!window) return place;
    int w = 0, h = 0;
    SDL_GetWindowSizeInPixels(window, &w, &h);
    const float scale = std::min(w / Window::width, h / Window::height);
    const int across = std::max(1, static_cast<int>(std::lround(Window::width * scale)));
    const int down = std::max(1, static_cast<int>(std::lround(Window::height * scale)));
    return {(w - across) / 2, (h - down) / 2, across, down};
  }

  void fit() {
    const SDL_Rect wanted = fitting();
    if (canvas && wanted.w == place.w && wanted.h == place.h) {
      place = wanted;
      return;
    }
    if (canvas) SDL_DestroyTexture(canvas);
    place = wanted;
    canvas = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_TARGET, place.w, place.h);
    if (!canvas) throw std::runtime_error(std::string("Can't draw into the window: ") + SDL_GetError());
  }
};

Window::Window() : parts_(std::make_unique<Parts>()) {}

Window::Window(const std::string& title) : Window() {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw std::runtime_error(std::string("No display: ") + SDL_GetError());
  const SDL_Point size = firstSize();
  parts_->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                                    size.y, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (parts_->window) parts_->renderer = chooseRenderer(parts_->window);
  if (!parts_->renderer) throw std::runtime_error(std::string("Can't open a window: ") + SDL_GetError());
  parts_->painter = std::make_unique<Painter>(parts_->renderer);
}

std::unique_ptr<Window> Window::offScreen(float pixelsPerUnit) {
  std::unique_ptr<Window> result(new Window);
  Parts& parts = *result->parts_;
  parts.place = {0, 0, static_cast<int>(std::lround(width * pixelsPerUnit)),
                 static_cast<int>(std::lround(height * pixelsPerUnit))};
  parts.memory.reset(
      SDL_CreateRGBSurfaceWithFormat(0, parts.place.w, parts.place.h, 32, SDL_PIXELFORMAT_RGB888));
  if (parts.memory) parts.renderer = SDL_CreateSoftwareRenderer(parts.memory.get());
  if (!parts.renderer) throw std::runtime_error(std::string("Can't draw off-screen: ") + SDL_GetError());
  parts.painter = std::make_unique<Painter>(parts.renderer);
  return result;
}

Window::~Window() = default;

bool Window::outdated() const {
  const SDL_Rect wanted = parts_->fitting();
  return !SDL_RectEquals(&wanted, &parts_->place);
}

Painter& Window::beginFrame() {
  if (parts_->window) {
    parts_->fit();
    SDL_SetRenderTarget(parts_->renderer, parts_->canvas);
  }
  parts_->painter->begin(parts_->place.w / width);
  return *parts_->painter;
}

void Window::present() {
  SDL_RenderFlush(parts_->renderer);
  if (parts_->canvas) refresh();
}

void Window::refresh() {
  if (!parts_->canvas) return;
  SDL_Renderer* renderer = parts_->renderer;
  SDL_SetRenderTarget(renderer, nullptr);
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
  SDL_RenderClear(renderer);
  SDL_SetTextureBlendMode(parts_->canvas, SDL_BLENDMODE_NONE);
  SDL_RenderCopy(renderer, parts_->canvas, nullptr, &parts_->place);
  SDL_RenderPresent(renderer);
}

Window::Capture Window::capture() const {
  Capture result{parts_->place.w, parts_->place.h, {}};
  result.rgb.resize(static_cast<size_t>(result.width) * result.height * 3);
  SDL_Texture* before = SDL_GetRenderTarget(parts_->renderer);
  SDL_SetRenderTarget(parts_->renderer, parts_->canvas);
  const bool read = SDL_RenderReadPixels(parts_->renderer, nullptr, SDL_PIXELFORMAT_RGB24, result.rgb.data(),
                                         result.width * 3) == 0;
  SDL_SetRenderTarget(parts_->renderer, before);
  return read ? result : Capture{};
}

bool Window::savePng(const std::filesystem::path& file) const {
  Capture screen = capture();
  const SurfacePtr picture(SDL_CreateRGBSurfaceWithFormatFrom(screen.rgb.data(), screen.width, screen.height,
                                                              24, screen.width * 3, SDL_PIXELFORMAT_RGB24));
  if (screen.width > 0 && picture && IMG_SavePNG(picture.get(), file.c_str()) == 0) return true;
  Log::error("No picture of the screen in " + file.string() + ": " + SDL_GetError());
  return false;
}

Vec2 Window::toUnits(float x, float y) const {
  float density = 1;  // pixels for each of the window's points
  if (parts_->window) {
    int points = 0, pixels = 0;
    SDL_GetWindowSize(parts_->window, &points, nullptr);
    SDL_GetWindowSizeInPixels(parts_->window, &pixels, nullptr);
    if (points > 0) density = static_cast<float>(pixels) / points;
  }
  const float scale = parts_->place.w / width;
  return {(x * density - parts_->place.x) / scale, (y * density - parts_->place.y) / scale};
}

SDL_Window* Window::handle() const { return parts_->window; }

}  // namespace velmora
