/*
 * Decodes pictures into 32-bit surfaces and shares them. One map finds a loaded texture that is
 * still held somewhere, without keeping it; a cache holds on to the recent ones. Both go by path
 * and write time, so a changed file is decoded again under a new key. Pictures decoded from memory
 * pass by both.
 */
#include "engine/textures.h"

#include <SDL_image.h>

#include <atomic>
#include <string>
#include <unordered_map>

#include "core/log.h"
#include "engine/lru_cache.h"
#include "engine/pixels.h"
#include "engine/resources.h"

namespace velmora {
namespace {

constexpr size_t kKeptBytes = 96u << 20;

struct Store {
  std::unordered_map<std::string, std::weak_ptr<const Texture>> known;
  LruCache<std::string, TextureRef> recent{kKeptBytes};
};

Store& store() {
  static Store instance;
  return instance;
}

TextureRef decoded(SDL_RWops* source, const std::string& what) {
  // The 1 lets SDL_image close the source, also when it fails.
  SurfacePtr picture(source ? IMG_Load_RW(source, 1) : nullptr);
  if (picture) picture.reset(SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_ARGB8888, 0));
  if (!picture) {
    Log::warning("Not a picture: " + what);
    return nullptr;
  }
  return std::make_shared<Texture>(picture.release());
}

}  // namespace

Texture::Texture(SDL_Surface* pixels) : pixels_(pixels) {
  // Counts up from 1 across threads, so an address used again can't pass for the same picture.
  static std::atomic<uint64_t> last = 0;
  id_ = ++last;
}

Texture::~Texture() { SDL_FreeSurface(pixels_); }
int Texture::width() const { return pixels_->w; }
int Texture::height() const { return pixels_->h; }

TextureRef Textures::find(std::string_view name) {
  const std::filesystem::path file = Resources::find(Resources::Kind::Picture, name);
  return file.empty() ? nullptr : load(file);
}

TextureRef Textures::load(const std::filesystem::path& file) {
  std::error_code error;
  const auto written = std::filesystem::last_write_time(file, error);
  if (error || !std::filesystem::is_regular_file(file, error)) return nullptr;
  const std::string key = file.string() + "|" + std::to_string(written.time_since_epoch().count());

  TextureRef texture = store().known[key].lock();
  if (!texture) texture = decoded(SDL_RWFromFile(file.c_str(), "rb"), file.string());
  if (!texture) {
    // The lookup above has made an empty entry, which would otherwise stay.
    store().known.erase(key);
    return nullptr;
  }
  store().known[key] = texture;
  // A picture of 1024 by 512 counts as 2,097,152 bytes.
  if (!store().recent.find(key))
    store().recent.put(key, texture, sizeof(uint32_t) * texture->width() * texture->height());
  return texture;
}

TextureRef Textures::decode(std::string_view bytes) {
  return decoded(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())),
                 std::to_string(bytes.size()) + " bytes");
}

}  // namespace velmora
