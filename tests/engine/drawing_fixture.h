#pragma once
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "core/log.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/text_layout.h"
#include "engine/window.h"

namespace velmora {

// Draws into memory and looks at the result, in units.
struct DrawingTest : testing::Test {
  std::unique_ptr<Window> window = Window::offScreen();
  Painter& painter = window->beginFrame();
  std::vector<std::string> log;

  DrawingTest() {
    Log::listen([this](LogKind, const std::string& line) { log.push_back(line); });
  }
  ~DrawingTest() override { Log::listen({}); }

  // "#rrggbb"
  std::string at(int x, int y) {
    const Window::Capture screen = window->capture();
    const uint8_t* pixel = &screen.rgb[(static_cast<size_t>(y) * screen.width + x) * 3];
    char text[8];
    std::snprintf(text, sizeof text, "#%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
    return text;
  }

  // A picture of whole pixels, given in rows of letters: r, g, b, w for white.
  static TextureRef pictureOf(const std::vector<std::string>& rows) {
    std::string file = "P3 " + std::to_string(rows[0].size()) + " " + std::to_string(rows.size()) + " 255\n";
    for (const std::string& row : rows)
      for (char c : row)
        file += c == 'r' ? "255 0 0 " : c == 'g' ? "0 255 0 " : c == 'b' ? "0 0 255 " : "255 255 255 ";
    return Textures::decode(file);
  }
};

}  // namespace velmora
