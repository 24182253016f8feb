#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/color.h"
#include "engine/drawing/transform.h"

namespace velmora {
class Bitmap;
}

// The typefaces of the game as one: each character comes from the first that has it, all on one baseline.
// Sizes are those of the em square. VELMORA_FONTS names the folder when the fonts don't lie where Debian puts
// them.
namespace velmora::Fonts {

constexpr float ascent = 1.04f;   // of a line above its baseline, in ems
constexpr float descent = 0.42f;  // below it: the tails of Arabic letters reach deep

float advance(char32_t character, bool bold);  // in ems; 0 when no font has it

struct Line {
  std::string shown;  // glyphs in the order in which they are drawn, neither joined nor reordered here
  Vec2 position;      // left end of the baseline, in pixels
};
struct Drawn {
  std::shared_ptr<const Bitmap> pixels;  // none when there is nothing to see
  int left = 0, top = 0;
};
Drawn draw(const std::vector<Line>& lines, float pixelSize, bool bold, const Color& color);

}  // namespace velmora::Fonts
