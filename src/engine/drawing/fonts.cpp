#include "engine/drawing/fonts.h"

#include <SDL_ttf.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "core/files.h"
#include "core/log.h"
#include "core/text/utf8.h"
#include "engine/drawing/bitmap.h"
#include "engine/drawing/lru_cache.h"

namespace velmora {
namespace {

struct CloseFont {
  void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
};
using FontPtr = std::unique_ptr<TTF_Font, CloseFont>;

// In this order: the Arabic face has all joined forms, but no Latin letters and little punctuation. Those
// from the third on have signs alone, most of them in one weight, and are read when the first of these comes.
constexpr std::array kFaces = {"NotoSansArabic", "NotoSans", "NotoSansMath", "NotoSansSymbols",
                               "NotoSansSymbols2"};
constexpr int kLetters = 1, kFirstSigns = 2;
constexpr float kMeasuringSize = 1000;

// What has no letter's face may be an emoji: pictures of one size, 136 pixels wide and somewhat wider than a
// letter is high.
constexpr int kEmoji = kFaces.size();
constexpr float kEmojiEm = 113;
// A skin tone, or the key around a digit. Alone it would be drawn beside what it belongs to.
constexpr bool changesEmojiBefore(char32_t c) { return (c >= 0x1F3FB && c <= 0x1F3FF) || c == 0x20E3; }

std::string fontFile(const std::string& name) {
  std::vector<std::string> folders = {"/usr/share/fonts/truetype/noto", "/usr/share/fonts/noto",
                                      "/usr/local/share/fonts"};
  if (const char* chosen = std::getenv("VELMORA_FONTS")) folders.insert(folders.begin(), chosen);
  for (const std::string& folder : folders)
    if (const std::string file = folder + "/" + name; Files::exists(file)) return file;
  Log::error("Missing font: " + name + " (packages fonts-noto-core and fonts-noto-color-emoji)");
  return {};
}

struct Glyph {
  int face = -1;  // none has it
  float advance = 0;
};

struct Library {
  Library() {
    if (TTF_Init() != 0) Log::error(std::string("Fonts: ") + TTF_GetError());
    for (const bool bold : {false, true})
      for (int face = 0; face < kFirstSigns; ++face) load(face, bold);
  }

  void load(int face, bool bold) {
    const bool heavy = bold && face < kFirstSigns;
    files[bold][face] =
        Files::read(fontFile(std::string(kFaces[face]) + (heavy ? "-Bold.ttf" : "-Regular.ttf")))
            .value_or("");
    measuring[bold][face] = open(face, bold, kMeasuringSize);
  }

  FontPtr open(int face, bool bold, float pixelSize) const {
    const std::string& file = files[bold][face];
    if (file.empty()) return nullptr;
    // One point at this resolution, which allows sizes between whole pixels.
    const auto resolution = static_cast<unsigned>(std::max(1L, std::lround(pixelSize * 72)));
    FontPtr font(TTF_OpenFontDPIRW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, 1,
                                   resolution, resolution));
    if (!font) {
      Log::error(std::string("Fonts: ") + kFaces[face] + ": " + TTF_GetError());
      return nullptr;
    }
    TTF_SetFontDirection(font.get(), TTF_DIRECTION_LTR);
    TTF_SetFontHinting(font.get(), TTF_HINTING_LIGHT_SUBPIXEL);
    TTF_SetFontKerning(font.get(), 0);  // lines are measured by the sum of their advances
    return font;
  }

  TTF_Font* sized(int face, bool bold, float pixelSize) {
    const int key = static_cast<int>(std::lround(pixelSize * 72)) * 16 + face * 2 + bold;
    if (FontPtr* found = fonts.find(key)) return found->get();
    return fonts.put(key, open(face, bold, pixelSize), 1).get();
  }

  Glyph glyph(char32_t character, bool bold) {
    const auto [at, isNew] = glyphs[bold].try_emplace(character);
    if (!isNew) return at->second;
    return at->second = find(character, bold);
  }

  Glyph find(char32_t character, bool bold) {
    const auto has = [&](TTF_Font* font) { return font && TTF_GlyphIsProvided32(font, character); };
    const auto code = static_cast<UChar32>(character);
    if (u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) return {};
    for (int face = 0; face < kFirstSigns; ++face)
      if (has(measuring[bold][face].get())) return measured(face, character, bold);
    if (!u_isgraph(code) || changesEmojiBefore(character)) return {};
    if (!emoji) emoji.reset(TTF_OpenFontDPI(fontFile("NotoColorEmoji.ttf").c_str(), 1, 72, 72));
    if (has(emoji.get())) {
      int left = 0, right = 0;  // the same for what takes no room, such as a joiner
      TTF_GlyphMetrics32(emoji.get(), character, &left, &right, nullptr, nullptr, nullptr);
      return right > left ? Glyph{kEmoji, static_cast<float>(right) / kEmojiEm} : Glyph{};
    }
    for (int face = kFirstSigns; face < kEmoji; ++face) {
      if (files[bold][face].empty()) load(face, bold);
      if (has(measuring[bold][face].get())) return measured(face, character, bold);
    }
    return measured(kLetters, character, bold);  // the empty box that a font has for what it doesn't know
  }

  Glyph measured(int face, char32_t character, bool bold) const {
    TTF_Font* font = measuring[bold][face].get();
    int advance = 0;
    if (!font || TTF_GlyphMetrics32(font, character, nullptr, nullptr, nullptr, nullptr, &advance)) return {};
    return {face, advance / kMeasuringSize};
  }

  std::array<std::array<std::string, kFaces.size()>, 2> files;
  std::array<std::array<FontPtr, kFaces.size()>, 2> measuring;
  std::array<std::unordered_map<char32_t, Glyph>, 2> glyphs;
  FontPtr emoji;  // opened for the first one
  LruCache<int, FontPtr> fonts{64};
};

Library& library() {
  static Library& instance = *new Library;  // the font library may be closed before statics go
  return instance;
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// A stretch of glyphs from one face, drawn in white.
struct Piece {
  Surface glyphs;
  PixelRect area;
  uint32_t alpha(int x, int y) const {
    const auto* row = static_cast<const uint8_t*>(glyphs->pixels) + static_cast<size_t>(y) * glyphs->pitch;
    return reinterpret_cast<const uint32_t*>(row)[x] >> 24;
  }
};

// The surface begins left of the pen when the first glyph reaches there.
void addPiece(std::vector<Piece>& pieces, const std::string& text, char32_t first, TTF_Font* font, Vec2 pen) {
  SDL_Surface* glyphs = TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255});
  if (!glyphs) return;
  int bearing = 0;
  TTF_GlyphMetrics32(font, first, &bearing, nullptr, nullptr, nullptr, nullptr);
  pieces.push_back({{glyphs, SDL_FreeSurface},
                    {static_cast<int>(std::lround(pen.x)) + std::min(bearing, 0),
                     static_cast<int>(std::lround(pen.y)) - TTF_FontAscent(font), glyphs->w, glyphs->h}});
}

// An emoji at its size in the text. It has its own colours.
struct Picture {
  Bitmap pixels;
  int x, y;
};

// Each pixel is the mean of those that it stands for.
Bitmap shrunk(const SDL_Surface& source, int width, int height) {
  Bitmap result(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const int left = x * source.w / width, right = std::max((x + 1) * source.w / width, left + 1);
      const int top = y * source.h / height, bottom = std::max((y + 1) * source.h / height, top + 1);
      std::array<int, 4> sum{};
      for (int row = top; row < bottom; ++row) {
        const auto* pixels = static_cast<const uint8_t*>(source.pixels) + row * source.pitch;
        for (int i = left * 4; i < right * 4; ++i) sum[i % 4] += pixels[i];
      }
      for (int part = 3; part >= 0; --part)
        result.row(y)[x] = result.row(y)[x] << 8 | sum[part] / ((right - left) * (bottom - top));
    }
  return result;
}

void addEmoji(std::vector<Picture>& pictures, char32_t character, float pixelSize, Vec2 pen) {
  TTF_Font* font = library().emoji.get();
  const Surface drawn(TTF_RenderGlyph32_Blended(font, character, {255, 255, 255, 255}), SDL_FreeSurface);
  if (!drawn) return;
  const auto scaled = [&](int pixels) { return std::lround(pixels * pixelSize / kEmojiEm); };
  pictures.push_back({shrunk(*drawn, std::max(1L, scaled(drawn->w)), std::max(1L, scaled(drawn->h))),
                      static_cast<int>(std::lround(pen.x)),
                      static_cast<int>(std::lround(pen.y) - scaled(TTF_FontAscent(font)))});
}

void addLine(std::vector<Piece>& pieces, std::vector<Picture>& pictures, const Fonts::Line& line,
             float pixelSize, bool bold) {
  std::string run;
  char32_t first = 0;
  int face = -1;
  Vec2 pen = line.position, begin = pen;
  const auto finish = [&] {
    if (!run.empty()) addPiece(pieces, run, first, library().sized(face, bold, pixelSize), begin);
    run.clear();
  };
  for (size_t at = 0; at < line.shown.size();) {
    const size_t start = at;
    const char32_t character = Utf8::next(line.shown, at);
    const Glyph glyph = library().glyph(character, bold);
    if (glyph.face < 0) continue;
    if (glyph.face != face) finish();
    if (glyph.face == kEmoji) {
      addEmoji(pictures, character, pixelSize, pen);
      pen.x += glyph.advance * pixelSize;
      continue;
    }
    if (run.empty()) {
      face = glyph.face;
      first = character;
      begin = pen;
    }
    run.append(line.shown, start, at - start);
    pen.x += glyph.advance * pixelSize;
  }
  finish();
}

// The smallest rectangle with everything that can be seen.
PixelRect used(const std::vector<Piece>& pieces, const std::vector<Picture>& pictures) {
  int left = std::numeric_limits<int>::max(), top = left, right = std::numeric_limits<int>::min(),
      bottom = right;
  for (const Picture& picture : pictures) {
    left = std::min(left, picture.x);
    right = std::max(right, picture.x + picture.pixels.width());
    top = std::min(top, picture.y);
    bottom = std::max(bottom, picture.y + picture.pixels.height());
  }
  for (const Piece& piece : pieces)
    for (int y = 0; y < piece.area.height; ++y)
      for (int x = 0; x < piece.area.width; ++x) {
        if (piece.alpha(x, y) == 0) continue;
        left = std::min(left, piece.area.x + x);
        right = std::max(right, piece.area.x + x + 1);
        top = std::min(top, piece.area.y + y);
        bottom = std::max(bottom, piece.area.y + y + 1);
      }
  return right > left ? PixelRect{left, top, right - left, bottom - top} : PixelRect{};
}

}  // namespace

float Fonts::advance(char32_t character, bool bold) { return library().glyph(character, bold).advance; }

Fonts::Drawn Fonts::draw(const std::vector<Line>& lines, float pixelSize, bool bold, const Color& color) {
  std::vector<Piece> pieces;
  std::vector<Picture> pictures;
  for (const Line& line : lines) addLine(pieces, pictures, line, pixelSize, bold);
  const PixelRect area = used(pieces, pictures);
  if (area.empty()) return {};

  auto bitmap = std::make_shared<Bitmap>(area.width, area.height);
  const uint32_t full = pixelOf(color.withAlpha(1));
  for (const Piece& piece : pieces) {
    const PixelRect part = piece.area.intersect(area);
    for (int y = part.y; y < part.bottom(); ++y)
      for (int x = part.x; x < part.right(); ++x) {
        const uint32_t pixel = times(full, factor(piece.alpha(x - piece.area.x, y - piece.area.y)));
        uint32_t& place = bitmap->row(y - area.y)[x - area.x];
        if (pixel >> 24 > place >> 24) place = pixel;  // joined letters overlap, and must not darken there
      }
  }
  for (const auto& [pixels, x, y] : pictures)
    velmora::draw(*bitmap, {pixels, pixels.area(), 1}, x - area.x, y - area.y, bitmap->area());
  return {bitmap, area.x, area.y};
}

}  // namespace velmora
