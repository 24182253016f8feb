/*
 * Repaints only what differs between two frames. A frame runs from begin over the adds to finish,
 * which compares its strokes with those of the frame before, gathers the differing places in a few
 * rectangles and draws each of them anew from the lowest stroke that still shows. The list and the
 * canvas are then remembered for the next comparison.
 */
#include "engine/strokes.h"

#include "engine/compose.h"

namespace velmora {
namespace {

constexpr size_t kMostAreas = 8;

int64_t sizeOf(const PixelRect& area) { return int64_t{area.width} * area.height; }

PixelRect around(const PixelRect& a, const PixelRect& b) {
  const int left = std::min(a.x, b.x), top = std::min(a.y, b.y);
  return {left, top, std::max(a.right(), b.right()) - left, std::max(a.bottom(), b.bottom()) - top};
}

// Areas that cost no more to draw as one become one.
void include(std::vector<PixelRect>& areas, PixelRect added) {
  if (added.empty()) return;
  // Two squares of 10 by 10 side by side join, as 200 isn't more than 100 + 100; corner to corner
  // they stay apart, 400 against 200. A joined area is compared with all the others again. At
  // eight areas the first one is joined at any cost, so there are never more.
  for (size_t i = 0; i < areas.size();) {
    const PixelRect both = around(areas[i], added);
    if (areas.size() < kMostAreas && sizeOf(both) > sizeOf(areas[i]) + sizeOf(added)) {
      ++i;
      continue;
    }
    added = both;
    areas.erase(areas.begin() + static_cast<long>(i));
    i = 0;
  }
  areas.push_back(added);
}

}  // namespace

void Stroke::draw(Bitmap& canvas, const PixelRect& clip) const {
  const PixelRect seen = clip.intersect(reach);
  if (seen.empty()) return;
  if (!pixels) return fill(canvas, reach, color, seen);
  std::shared_ptr<const Bitmap> shown = pixels;
  if (sector.share < 1) shown = std::make_shared<Bitmap>(velmora::sector(*pixels, centre, sector));
  const Stamp stamp{*shown, part, opaque, alpha};
  if (upright)
    velmora::draw(canvas, stamp, x, y, seen);
  else
    velmora::draw(canvas, stamp, toCanvas, seen);
}

bool Stroke::hides(const PixelRect& area) const {
  if (reach.intersect(area) != area) return false;
  if (!pixels) return color >> 24 == 0xff;
  return upright && opaque && alpha >= 1 && sector.share >= 1;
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
  // Before A B, now A X B: the equal ends are cut off and only X remains.
  size_t first = 0, end = now_.size(), endBefore = before_.size();
  while (first < end && first < endBefore && now_[first] == before_[first]) ++first;
  while (first < end && first < endBefore && now_[end - 1] == before_[endBefore - 1]) --end, --endBefore;
  const bool inPairs = end == endBefore;
  std::vector<PixelRect> areas;
  for (size_t i = first; i < std::max(end, endBefore); ++i) {
    if (inPairs && now_[i] == before_[i]) continue;
    if (i < end) include(areas, now_[i].reach);
    if (i < endBefore) include(areas, before_[i].reach);
  }
  return areas;
}

void Strokes::finish() {
  for (const PixelRect& area : changes()) {
    const auto hides = [&](const Stroke& stroke) { return stroke.hides(area); };
    // base() lies one past the stroke found, so it is stepped back; with none found it is begin(),
    // and black goes beneath everything.
    auto lowest = std::find_if(now_.rbegin(), now_.rend(), hides).base();
    if (lowest == now_.begin())
      fill(*canvas_, area, 0xff000000, area);
    else
      --lowest;
    std::for_each(lowest, now_.end(), [&](const Stroke& stroke) { stroke.draw(*canvas_, area); });
  }
  before_ = now_;
  shown_ = canvas_;
}

}  // namespace velmora
