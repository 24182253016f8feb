#pragma once
#include <SDL.h>

namespace bench {

// One copy of a whole screen with alpha 128 everywhere, by the same software renderer.
class FullCopy {
 public:
  FullCopy() {
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 1080, 1920, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_FillRect(picture, nullptr, 0x80407090);
    texture_ = SDL_CreateTextureFromSurface(renderer_, picture);
    SDL_SetTextureBlendMode(texture_, SDL_BLENDMODE_BLEND);
    SDL_FreeSurface(picture);
  }
  void draw() {
    SDL_RenderCopy(renderer_, texture_, nullptr, nullptr);
    SDL_RenderFlush(renderer_);
  }

 private:
  SDL_Surface* target_ = SDL_CreateRGBSurfaceWithFormat(0, 1080, 1920, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_Renderer* renderer_ = SDL_CreateSoftwareRenderer(target_);
  SDL_Texture* texture_ = nullptr;
};

}  // namespace bench
