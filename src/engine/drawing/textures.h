#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace velmora {

class Bitmap;

// A picture, shared by everything that shows it. It keeps the file's bytes; its pixels are there while they
// are needed.
class Texture {
 public:
  Texture(std::string file, int width, int height);
  int width() const { return width_; }
  int height() const { return height_; }
  uint64_t id() const { return id_; }  // never used again for another one
  std::shared_ptr<const Bitmap> pixels() const;

 private:
  std::string file_;
  int width_, height_;
  uint64_t id_;
};

using TextureRef = std::shared_ptr<const Texture>;

// All of these answer with none when there is no such picture; a damaged one is also named in the log. The
// same file gives the same texture for as long as it is among the latest ones.
namespace Textures {
TextureRef find(std::string_view name);              // a resource, such as "Images/currency/bankCoin"
TextureRef load(const std::filesystem::path& file);  // read again when the file has changed
TextureRef decode(std::string bytes);                // PNG or JPEG
}  // namespace Textures

}  // namespace velmora
