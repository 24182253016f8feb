#pragma once
#include <SDL.h>

#include <memory>

#include "engine/color.h"
#include "engine/painter.h"

// Work on pixels in memory: what the painter prepares once, so that drawing it again is a plain copy. All
// surfaces here have 32 bits a pixel, alpha first.
namespace velmora {

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using SurfacePtr = std::unique_ptr<SDL_Surface, FreeSurface>;

SurfacePtr newSurface(int width, int height);  // transparent; throws std::bad_alloc
inline uint32_t* pixelRow(const SDL_Surface& surface, int y) {
  return reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(surface.pixels) +
                                     static_cast<size_t>(y) * surface.pitch);
}

// The picture at its final size and colour; its borders are drawn `borderScale` times as wide as in the
// picture.
SurfacePtr compose(SDL_Surface& picture, const Borders& borders, float borderScale, int width, int height,
                   const Color& tint);
SurfacePtr verticalGradient(int width, int height, const Color& top, const Color& bottom);

// The largest part that covers everything below it; empty when there is none.
SDL_Rect opaquePart(const SDL_Surface& surface);
// The smallest part with everything that can be seen; empty when there is nothing.
SDL_Rect visiblePart(const SDL_Surface& surface);

}  // namespace velmora
