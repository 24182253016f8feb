/*
 * Turns picture files into textures that keep the encoded bytes, while their pixels live in a
 * cache and can be decoded again at need. One cache holds textures by path and time of writing,
 * the other pixels by texture id. `find` takes a PNG's size from its header and leaves decoding to
 * `Texture::pixels`; `load` and `decode` do it at once, so that bad input gives a null texture.
 */
#include "engine/drawing/textures.h"

#include <SDL_image.h>

#include <atomic>

#include "core/files.h"
#include "core/log.h"
#include "engine/drawing/bitmap.h"
#include "engine/drawing/lru_cache.h"
#include "engine/resources.h"

namespace velmora {
namespace {

using BitmapRef = std::shared_ptr<const Bitmap>;

LruCache<std::string, TextureRef>& files() {
  static LruCache<std::string, TextureRef> cache(16u << 20);
  return cache;
}

LruCache<uint64_t, BitmapRef>& decoded() {
  // At four bytes a pixel, this is about two pictures of 1024 by 1024.
  static LruCache<uint64_t, BitmapRef> cache(8u << 20);
  return cache;
}

void multiplyAlpha(Bitmap& bitmap) {
  for (int y = 0; y < bitmap.height(); ++y)
    for (uint32_t* pixel = bitmap.row(y); pixel != bitmap.row(y) + bitmap.width(); ++pixel) {
      const uint32_t alpha = *pixel >> 24;
      if (alpha == 255) continue;
      if (alpha == 0) {
        *pixel = 0;
        continue;
      }
      // Adding 127 rounds to the nearest: 200 at alpha 128 becomes (25600 + 127) / 255 = 100. The
      // division comes before the shift back into place.
      const auto part = [&](int shift) { return ((*pixel >> shift & 0xff) * alpha + 127) / 255 << shift; };
      *pixel = alpha << 24 | part(16) | part(8) | part(0);
    }
}

BitmapRef decodePixels(const std::string& file) {
  SDL_RWops* source = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  // The 1 has the loader close the source. The source only points into `file`, which must
  // therefore stay until the picture is loaded.
  SDL_Surface* picture = source ? IMG_Load_RW(source, 1) : nullptr;
  if (!picture) return nullptr;
  auto bitmap = std::make_shared<Bitmap>(picture->w, picture->h);
  // This surface writes straight into the bitmap's memory, which must hold its rows without gaps.
  // Freeing the surface leaves that memory alone.
  SDL_Surface* target = SDL_CreateRGBSurfaceWithFormatFrom(bitmap->row(0), picture->w, picture->h, 32,
                                                           picture->w * 4, SDL_PIXELFORMAT_ARGB8888);
  // Otherwise the copy would be blended with what is in the bitmap, and the alpha values would be
  // lost.
  SDL_SetSurfaceBlendMode(picture, SDL_BLENDMODE_NONE);
  const bool copied = SDL_BlitSurface(picture, nullptr, target, nullptr) == 0;
  SDL_FreeSurface(target);
  SDL_FreeSurface(picture);
  multiplyAlpha(*bitmap);
  return copied ? bitmap : nullptr;
}

// Where a PNG file says how large it is. None for others.
std::optional<std::pair<int, int>> pngSize(std::string_view file) {
  if (file.size() < 24 || !file.starts_with("\x89PNG\r\n\x1a\n") || file.substr(12, 4) != "IHDR") return {};
  auto number = [&](size_t at) {
    int value = 0;
    // The highest byte comes first: 0, 0, 1, 64 is 256 + 64 = 320. Without the cast, bytes from
    // 128 on could turn negative and spoil the others.
    for (size_t i = at; i < at + 4; ++i) value = value << 8 | static_cast<unsigned char>(file[i]);
    return value;
  };
  return std::pair(number(16), number(20));
}

TextureRef make(std::string file, const std::string& name) {
  const BitmapRef pixels = decodePixels(file);
  if (!pixels) {
    Log::warning("Not a picture: " + name);
    return nullptr;
  }
  auto texture = std::make_shared<Texture>(std::move(file), pixels->width(), pixels->height());
  // The pixels are already there, so the first drawing needn't decode them again.
  decoded().put(texture->id(), pixels, pixels->bytes());
  return texture;
}

TextureRef cached(const std::filesystem::path& file,
                  TextureRef (*read)(std::string bytes, const std::string& path)) {
  std::error_code error;
  const auto written = std::filesystem::last_write_time(file, error);
  // A file that was written again gets a new key and is read anew; the texture under the old key
  // is no longer asked for.
  const std::string key = file.string() + "|" + std::to_string(written.time_since_epoch().count());
  if (const TextureRef* known = files().find(key)) return *known;

  std::optional<std::string> bytes = Files::read(file);
  if (!bytes) return nullptr;
  // Taken now, because the bytes are moved away in the next step.
  const size_t size = bytes->size();
  TextureRef texture = read(*std::move(bytes), file.string());
  // A failure isn't kept, so the next call tries the file again.
  return texture ? files().put(key, texture, size) : nullptr;
}

}  // namespace

Texture::Texture(std::string file, int width, int height)
    : file_(std::move(file)), width_(width), height_(height) {
  static std::atomic<uint64_t> last = 0;
  id_ = ++last;
}

BitmapRef Texture::pixels() const {
  if (const BitmapRef* found = decoded().find(id_)) return *found;
  // Room is made before decoding, so that the cache gives up old pixels before the new ones take
  // up memory.
  decoded().makeRoom(sizeof(uint32_t) * width_ * height_);
  BitmapRef pixels = decodePixels(file_);
  if (!pixels) {
    Log::warning("A picture of the game is damaged");
    // A bitmap of the announced size takes their place. It is cached like any other, so the
    // warning doesn't come back with each frame.
    pixels = std::make_shared<Bitmap>(width_, height_);
  }
  return decoded().put(id_, pixels, pixels->bytes());
}

TextureRef Textures::find(std::string_view name) {
  const std::filesystem::path file = Resources::find(Resources::Kind::Picture, name);
  return file.empty() ? nullptr : cached(file, [](std::string bytes, const std::string& path) {
    // The game's own pictures are sound, so their pixels can wait until they are seen. Many never are.
    const auto size = pngSize(bytes);
    // Pictures without a readable PNG header are decoded at once, as their size isn't known
    // otherwise.
    return size ? std::make_shared<Texture>(std::move(bytes), size->first, size->second)
                : make(std::move(bytes), path);
  });
}

TextureRef Textures::load(const std::filesystem::path& file) { return cached(file, &make); }

TextureRef Textures::decode(std::string bytes) {
  // Made before the bytes are moved; it only serves the warning. Nothing is looked up here, so the
  // same bytes give a new texture each time.
  const std::string name = std::to_string(bytes.size()) + " bytes";
  return make(std::move(bytes), name);
}

}  // namespace velmora
