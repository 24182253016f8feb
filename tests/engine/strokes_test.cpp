/*
 * Checks the drawing shortcuts against plain drawing, pixel for pixel, on random input from fixed
 * seeds, so that a failure comes back on the next run. A random Screen is drawn into a window that
 * keeps its last frame and into one that is told to draw everything anew. Overlapping cards go
 * through Strokes and, one after the other, straight onto a second bitmap. Random pictures are
 * drawn once as a Sprite and once with the general draw().
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/drawing/compose.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/strokes.h"
#include "engine/drawing/text_layout.h"
#include "engine/resources.h"
#include "engine/window.h"

namespace velmora {
namespace {

// What a screen may show, changed at random.
class Screen {
 public:
  explicit Screen(unsigned seed) : random_(seed) {
    for (int i = 0; i < 25; ++i) things_.push_back(thing());
  }

  // Makes up to three changes, so that most of the screen stays as it was and a frame can also be
  // wholly unchanged.
  void change() {
    for (int i = any(0, 3); i > 0; --i) {
      // Chosen anew in each round, since an insert or erase makes older iterators invalid.
      auto at = things_.begin() + any(0, static_cast<int>(things_.size()) - 1);
      switch (any(0, 7)) {
        case 0:
          things_.insert(at, thing());
          break;
        case 1:
          // Keeps at least ten things, so that the choice of a position above has something to
          // choose from.
          if (things_.size() > 10) things_.erase(at);
          break;
        case 2:
          std::iter_swap(at, things_.begin());
          break;
        case 3:
          at->place.x += 3.3f;
          break;
        case 4:
          at->alpha = share();
          break;
        case 5:
          at->fill.share = share();
          break;
        case 6:
          at->turn += 7;
          break;
        default:
          *at = thing();
      }
    }
  }

  void draw(Painter& painter) const {
    static const TextureRef pictures[] = {Textures::find("ui/card"), Textures::find("ui/circleRing"),
                                          Textures::find("ui/background")};
    static const TextLayout texts[] = {{"مرحبا بكم", {60}, {300, 100}}, {"Next round: 12", {40}, {300, 200}}};
    for (const Thing& thing : things_) {
      // The clip is pushed under the identity, not under the transform that the thing before left
      // behind.
      painter.setTransform({});
      if (thing.clip.width > 0) painter.pushClip(thing.clip);
      painter.pushAlpha(thing.alpha);
      // The rightmost map comes first: a thing is scaled, then turned, then moved to its place.
      painter.setTransform(Transform2D::translation(thing.place.x, thing.place.y) *
                           Transform2D::rotation(thing.turn) *
                           Transform2D::scaling(thing.scale, thing.scale));
      // Centred on the origin, so that a thing turns about its own middle.
      const Rect box{-thing.size.x / 2, -thing.size.y / 2, thing.size.x, thing.size.y};
      // Kinds 0 to 2 are the pictures, 3 and 4 the texts, and 5 is a plain rectangle. The range in
      // thing() has to match.
      if (thing.kind < 3)
        painter.picture(pictures[thing.kind], box, thing.color, {}, thing.fill);
      else if (thing.kind < 5)
        painter.text(texts[thing.kind - 3], {box.x, box.y}, thing.color);
      else
        painter.rectangle(box, thing.color);
      // The pops mirror the pushes in reverse order and under the same condition; otherwise a clip
      // or alpha would spill over to the next thing.
      painter.popAlpha();
      if (thing.clip.width > 0) painter.popClip();
    }
  }

 private:
  struct Thing {
    int kind;
    Vec2 place, size;
    float scale, turn, alpha;
    Color color;
    Rect clip;
    Fill fill;
  };

  int any(int low, int high) { return std::uniform_int_distribution(low, high)(random_); }
  // One time in four exactly 1, so that fully opaque things, which can hide others, are common.
  // Otherwise it is a whole number of hundredths.
  float share() { return any(0, 3) ? static_cast<float>(any(0, 100)) / 100 : 1; }
  bool seldom() { return any(0, 2) == 0; }
  Vec2 place(int low, int width, int height) {
    return {static_cast<float>(any(low, width)) + share(), static_cast<float>(any(low, height)) + share()};
  }
  Thing thing() {
    const Vec2 corner = place(0, 900, 1700), size = place(5, 500, 700);
    // Values in braces are evaluated from left to right, so a seed gives the same things each
    // time. Arguments in parentheses would have no fixed order.
    return {any(0, 5),
            place(-100, 1200, 2000),
            place(1, 700, 700),
            seldom() ? 0.3f + 2 * share() : 1,
            seldom() ? static_cast<float>(any(0, 360)) : 0,
            share(),
            {share(), share(), share(), share()},
            seldom() ? Rect{corner.x, corner.y, size.x, size.y} : Rect{},
            {seldom() ? Fill::Kind::Radial : Fill::Kind::Linear, static_cast<Fill::Side>(any(0, 3)), share(),
             seldom()}};
  }

  std::mt19937 random_;
  std::vector<Thing> things_;
};

// What lies over or under a change, shines through, is cut off, turned or gone.
TEST(Strokes, DrawingWhatChangedLooksLikeDrawingAll) {
  for (const float pixelsPerUnit : {0.2f, 0.37f}) {
    // Both windows live through all 60 frames, so a mistake in what the first one keeps can also
    // show up in a later frame.
    const auto kept = Window::offScreen(pixelsPerUnit), fresh = Window::offScreen(pixelsPerUnit);
    Screen screen(static_cast<unsigned>(pixelsPerUnit * 100));
    ASSERT_TRUE(Textures::find("ui/circleRing"));
    for (int i = 0; i < 60; ++i) {
      screen.change();
      screen.draw(kept->beginFrame());
      Painter& painter = fresh->beginFrame();
      // Has to come before the drawing, so that this window owes nothing to its last frame.
      painter.drawAnew();
      screen.draw(painter);
      // Compared inside ASSERT_TRUE, because ASSERT_EQ would print all the pixels on a failure.
      ASSERT_TRUE(kept->capture().rgb == fresh->capture().rgb) << "frame " << i << " at " << pixelsPerUnit;
    }
  }
}

// Cards that hide parts of each other.
TEST(Strokes, LeaveOutOnlyWhatNobodySees) {
  const auto card = std::make_shared<Bitmap>(
      compose(*Textures::find("ui/card")->pixels(), {50, 44, 50, 56}, 1, 300, 200, {}));
  const PixelRect solid = solidPart(*card);
  // The solid part must be more than 28000 of the card's 60000 pixels, or there would be little
  // for a card to hide.
  EXPECT_GT(solid.width * solid.height, 200 * 140);
  std::mt19937 random(1);
  const auto any = [&](int low, int high) { return std::uniform_int_distribution(low, high)(random); };
  for (int round = 0; round < 20; ++round) {
    Bitmap canvas(400, 600), expected(400, 600);
    // The canvas itself is not filled here, so Strokes has to turn out opaque black wherever no
    // card lies.
    fill(expected, expected.area(), 0xff000000, expected.area());
    Strokes strokes;
    strokes.begin(canvas);
    for (int i = 0; i < 15; ++i) {
      // A card of 300 by 200 always keeps at least 100 columns and rows on the canvas: at x = -200
      // it covers columns 0 to 99, and at y = 500 the last 100 rows. So its reach is never empty.
      Stroke stroke{
          .pixels = card, .part = card->area(), .solid = solid, .x = any(-200, 300), .y = any(-100, 500)};
      // About one card in four shines through and must not hide what is under it.
      stroke.alpha = any(0, 3) ? 1 : 0.5f;
      stroke.reach = PixelRect{stroke.x, stroke.y, 300, 200}.intersect(canvas.area());
      stroke.draw(expected, expected.area());
      strokes.add(stroke);
    }
    // The canvas is compared only after this call, as strokes may be held back until then.
    strokes.finish();
    for (int y = 0; y < canvas.height(); ++y)
      ASSERT_TRUE(std::equal(canvas.row(y), canvas.row(y) + canvas.width(), expected.row(y)))
          << round << " " << y;
  }
}

// Empty, plain, shining through and many-coloured in any order, at every edge and alpha.
TEST(Sprite, LooksLikeThePictureThatItWasMadeOf) {
  std::mt19937 random(2);
  const auto any = [&](int low, int high) { return std::uniform_int_distribution(low, high)(random); };
  for (int round = 0; round < 200; ++round) {
    Bitmap picture(any(1, 150), any(1, 12));
    for (int y = 0; y < picture.height(); ++y) {
      // About half of the rows repeat the one above, so that equal rows occur as well as different
      // ones. The first has none to copy.
      if (y && any(0, 1)) {
        std::copy_n(picture.row(y - 1), picture.width(), picture.row(y));
        continue;
      }
      // Fills the row with runs of 1 to 40 pixels, cut off at the edge. An even run keeps its
      // first colour, any other gets a new one at each pixel.
      for (int x = 0; x < picture.width();) {
        const bool even = any(0, 1);
        uint32_t pixel = 0;
        for (int end = std::min(picture.width(), x + any(1, 40)), first = x; x < end; ++x) {
          // The factor is 0, 85, 170 or 256, so a pixel is scaled to nothing, a third, two thirds
          // or left whole.
          if (x == first || !even) pixel = times(any(0, 0xffffff) | 0xff000000, any(0, 3) * 256 / 3);
          picture.row(y)[x] = pixel;
        }
      }
    }
    Bitmap canvas(120, 20), expected(120, 20);
    for (Bitmap* target : {&canvas, &expected}) fill(*target, target->area(), 0xff336699, target->area());
    // May start before the canvas and end behind it: 60 + 100 is beyond the width of 120.
    const PixelRect clip{any(-5, 60), any(-5, 10), any(1, 100), any(1, 20)};
    // Gives 0, 0.5 or 1: invisible, half and opaque.
    const float alpha = static_cast<float>(any(0, 2)) / 2;
    const int x = any(-60, 100), y = any(-6, 15);
    Sprite(picture).draw(canvas, x, y, alpha, clip);
    draw(expected, {picture, picture.area(), alpha}, x, y, clip);
    for (int line = 0; line < canvas.height(); ++line)
      ASSERT_TRUE(std::equal(canvas.row(line), canvas.row(line) + canvas.width(), expected.row(line)))
          << round << " " << line;
  }
}

}  // namespace
}  // namespace velmora
