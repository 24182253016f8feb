#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>

struct SDL_Surface;

namespace velmora {

// A decoded picture, shared by everything that shows it. It knows nothing of the window, so it outlives one.
class Texture {
 public:
  explicit Texture(SDL_Surface* pixels);  // takes it over; 32 bits a pixel, alpha first
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  int width() const;
  int height() const;
  SDL_Surface* pixels() const { return pixels_; }
  uint64_t id() const { return id_; }  // never used again for another one

 private:
  SDL_Surface* pixels_;
  uint64_t id_;
};

using TextureRef = std::shared_ptr<const Texture>;

// Each picture is decoded once while somebody shows it, and the latest ones are kept beyond that. All of
// these answer with none when there is no such picture; a damaged one is also named in the log.
namespace Textures {
TextureRef find(std::string_view name);              // a resource, such as "Images/currency/bankCoin"
TextureRef load(const std::filesystem::path& file);  // read again when the file has changed
TextureRef decode(std::string_view bytes);           // PNG or JPEG
}  // namespace Textures

}  // namespace velmora
