#pragma once
#include "engine/drawing/bitmap.h"
#include "engine/drawing/painter.h"

// Pictures as the painter needs them, made once and then copied.
namespace velmora {

// A picture at its final size and colour. Its borders come out `borderScale` times as wide as they are in the
// picture.
Bitmap compose(const Bitmap& picture, const Borders& borders, float borderScale, int width, int height,
               const Color& tint);

// The smallest part outside of which all is transparent, and one pixel around it, so that it is as smooth
// when turned.
PixelRect seenPart(const Bitmap& picture);

// A large part through whose pixels nothing shines: all but the round corners of a card, for instance.
PixelRect solidPart(const Bitmap& picture);

// What a radial fill around that point shows of a picture, smooth at its two edges.
Bitmap sector(const Bitmap& picture, Vec2 centre, const Fill& fill);

}  // namespace velmora
