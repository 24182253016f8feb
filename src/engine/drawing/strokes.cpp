/*
 * Collects a frame's strokes and redraws only the areas in which they differ from the frame
 * before. `begin` sets the canvas and empties the list, `add` appends from the bottom up, and
 * `finish` compares, draws and remembers the list. Each changed area is built anew from black or
 * from something solid, so areas may overlap without a translucent stroke being mixed in twice.
 */
#include "engine/drawing/strokes.h"

#include "engine/drawing/compose.h"

namespace velmora {
namespace {

constexpr size_t kMostAreas = 8;
constexpr int64_t kWorthCutting = 8192;  // pixels: more pieces cost time, too

int64_t sizeOf(const PixelRect& area) { return int64_t{area.width} * area.height; }

PixelRect around(const PixelRect& a, const PixelRect& b) {
  const int left = std::min(a.x, b.x), top = std::min(a.y, b.y);
  return {left, top, std::max(a.right(), b.right()) - left, std::max(a.bottom(), b.bottom()) - top};
}

// Areas that cost no more to draw as one become one.
void include(std::vector<PixelRect>& areas, PixelRect added) {
  if (added.empty()) return;
  for (size_t i = 0; i < areas.size();) {
    const PixelRect both = around(areas[i], added);
    // Two squares of 10 by 10 side by side span 200 pixels, no more than their sum, and become
    // one; corner to corner they span 400 and stay apart. Once there are eight areas, the next is
    // joined to the first whatever it costs.
    if (areas.size() < kMostAreas && sizeOf(both) > sizeOf(areas[i]) + sizeOf(added)) {
      ++i;
      continue;
    }
    added = both;
    areas.erase(areas.begin() + static_cast<long>(i));
    // The grown area may now be worth joining with one that was passed over, so the search starts
    // again.
    i = 0;
  }
  areas.push_back(added);
}

// Takes one area out of the others.
void cut(std::vector<PixelRect>& areas, const PixelRect& taken) {
  std::vector<PixelRect> rest;
  for (const PixelRect& area : areas) {
    const PixelRect hole = area.intersect(taken);
    if (hole.empty()) {
      rest.push_back(area);
      continue;
    }
    // The bands above and below take the full width, those at the sides only the hole's height, so
    // that the pieces never overlap. A hole of 40 by 40 at (20, 30) in 100 by 100 leaves 100x30,
    // 100x30, 20x40 and 40x40.
    for (const PixelRect& side : {PixelRect{area.x, area.y, area.width, hole.y - area.y},
                                  PixelRect{area.x, hole.bottom(), area.width, area.bottom() - hole.bottom()},
                                  PixelRect{area.x, hole.y, hole.x - area.x, hole.height},
                                  PixelRect{hole.right(), hole.y, area.right() - hole.right(), hole.height}})
      if (!side.empty()) rest.push_back(side);
  }
  areas = std::move(rest);
}

}  // namespace

void Stroke::draw(Bitmap& canvas, const PixelRect& clip) const {
  const PixelRect seen = clip.intersect(reach);
  if (seen.empty()) return;
  if (sprite) return sprite->draw(canvas, x, y, alpha, seen);
  if (!pixels) return fill(canvas, reach, color, seen);
  std::shared_ptr<const Bitmap> shown = pixels;
  // The cut pixels are a new bitmap that `shown` keeps alive until they are drawn. The namespace
  // is written out because the member of the same name hides the function.
  if (sector.share < 1) shown = std::make_shared<Bitmap>(velmora::sector(*pixels, centre, sector));
  const Stamp stamp{*shown, part, alpha};
  if (upright)
    velmora::draw(canvas, stamp, x, y, seen);
  else
    velmora::draw(canvas, stamp, toCanvas, seen);
}

PixelRect Stroke::hides() const {
  // A plain colour is drawn without regard to `alpha`, so its own top byte alone decides.
  if (!pixels && !sprite) return color >> 24 == 0xff ? reach : PixelRect{};
  if (!upright || alpha < 1 || sector.share < 1) return {};
  return PixelRect{x + solid.x, y + solid.y, solid.width, solid.height}.intersect(reach);
}

void Strokes::begin(Bitmap& canvas) {
  canvas_ = &canvas;
  now_.clear();
}

void Strokes::add(Stroke stroke) {
  if (!stroke.reach.empty()) now_.push_back(std::move(stroke));
}

// Where the two frames' strokes differ. What is alike stands in the same order in both, so that everything
// outside these areas looks as it did.
std::vector<PixelRect> Strokes::changes() const {
  if (shown_ != canvas_) return {canvas_->area()};
  // Strokes that are alike at both ends are skipped. If A B C becomes A X B C, only X is left,
  // with nothing from before to compare it to.
  size_t first = 0, end = now_.size(), endBefore = before_.size();
  while (first < end && first < endBefore && now_[first] == before_[first]) ++first;
  while (first < end && first < endBefore && now_[end - 1] == before_[endBefore - 1]) --end, --endBefore;
  const bool inPairs = end == endBefore;
  std::vector<PixelRect> areas;
  for (size_t i = first; i < std::max(end, endBefore); ++i) {
    if (inPairs && now_[i] == before_[i]) continue;
    // Both places count: the new one has to show the stroke, the old one what was behind it.
    if (i < end) include(areas, now_[i].reach);
    if (i < endBefore) include(areas, before_[i].reach);
  }
  return areas;
}

// From the top down, since what lies under something solid needn't be drawn.
void Strokes::draw(const PixelRect& area) const {
  std::vector<PixelRect> open{area};
  std::vector<std::pair<const Stroke*, PixelRect>> pieces;
  for (auto stroke = now_.rbegin(); stroke != now_.rend() && !open.empty(); ++stroke) {
    const PixelRect whole = stroke->reach.intersect(area);
    if (whole.empty()) continue;
    const size_t before = pieces.size();
    int64_t hidden = sizeOf(whole);
    for (const PixelRect& each : open)
      if (const PixelRect part = each.intersect(whole); !part.empty()) {
        pieces.emplace_back(&*stroke, part);
        hidden -= sizeOf(part);
      }
    // Drawing the stroke once, hidden parts included, is cheaper than many small pieces. It does
    // no harm, since what hides those parts is drawn later, on top.
    if (pieces.size() > before + 1 && hidden < kWorthCutting) {
      pieces.resize(before);
      pieces.emplace_back(&*stroke, whole);
    }
    const PixelRect solid = stroke->hides().intersect(area);
    // A solid part that covers the whole area leaves nothing open, which ends the loop. Smaller
    // ones are cut out from 8192 pixels on, such as 128 by 64.
    if (solid == area || (!solid.empty() && sizeOf(solid) >= kWorthCutting)) cut(open, solid);
  }
  // Nothing solid covers what is still open, and the canvas there still holds the last frame.
  for (const PixelRect& rest : open) fill(*canvas_, rest, 0xff000000, rest);
  for (auto piece = pieces.rbegin(); piece != pieces.rend(); ++piece)
    piece->first->draw(*canvas_, piece->second);
}

void Strokes::finish() {
  for (const PixelRect& area : changes()) draw(area);
  // A copy, not a move: strokes added after this are compared with the full list at the next call,
  // so that only they are drawn.
  before_ = now_;
  shown_ = canvas_;
}

}  // namespace velmora
