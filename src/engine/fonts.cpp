/*
 * Measures characters and draws lines of text into a bitmap through SDL_ttf, with an Arabic face
 * and a general one. Widths come from fonts opened once at a large size and are scaled to the size
 * asked for. Drawing cuts each line into runs of one face, renders them in white, finds the
 * rectangle that holds something visible and only then makes the bitmap and colours it. One
 * Library, built at first use, keeps the font bytes, the measured glyphs and the sized fonts for
 * both jobs.
 */
#include "engine/fonts.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "core/files.h"
#include "core/log.h"
#include "core/utf8.h"
#include "engine/bitmap.h"
#include "engine/lru_cache.h"

namespace velmora {
namespace {

struct CloseFont {
  void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
};
using FontPtr = std::unique_ptr<TTF_Font, CloseFont>;

// In this order: the Arabic face has all joined forms, but no Latin letters and little punctuation.
constexpr std::array kFaces = {"NotoSansArabic", "NotoSans"};
// SDL_ttf gives advances in whole pixels, so at this size they are rounded to a thousandth of the
// font size.
constexpr float kMeasuringSize = 1000;

std::string fontFile(const std::string& name) {
  std::vector<std::string> folders = {"/usr/share/fonts/truetype/noto", "/usr/share/fonts/noto",
                                      "/usr/local/share/fonts"};
  // A folder named by the environment goes in front, and the first folder that has the file wins.
  if (const char* chosen = std::getenv("VELMORA_FONTS")) folders.insert(folders.begin(), chosen);
  for (const std::string& folder : folders)
    if (auto bytes = Files::read(folder + "/" + name)) return *std::move(bytes);
  Log::error("Missing font: " + name + " (package fonts-noto-core)");
  return {};
}

struct Glyph {
  int face = -1;  // none has it
  // As a part of the font size: 0.5 is 10 pixels at a size of 20.
  float advance = 0;
};

struct Library {
  Library() {
    if (TTF_Init() != 0) Log::error(std::string("Fonts: ") + TTF_GetError());
    for (int bold = 0; bold < 2; ++bold)
      for (size_t face = 0; face < kFaces.size(); ++face) {
        files[bold][face] = fontFile(std::string(kFaces[face]) + (bold ? "-Bold.ttf" : "-Regular.ttf"));
        measuring[bold][face] = open(face, bold, kMeasuringSize);
      }
  }

  FontPtr open(int face, bool bold, float pixelSize) const {
    const std::string& file = files[bold][face];
    if (file.empty()) return nullptr;
    // One point at this resolution, which allows sizes between whole pixels.
    const auto resolution = static_cast<unsigned>(std::max(1L, std::lround(pixelSize * 72)));
    // The bytes are not copied and the open font goes on reading them, so `files` must stay as the
    // constructor left it.
    FontPtr font(TTF_OpenFontDPIRW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, 1,
                                   resolution, resolution));
    if (!font) {
      Log::error(std::string("Fonts: ") + kFaces[face] + ": " + TTF_GetError());
      return nullptr;
    }
    // addLine moves its pen to the right through the text as it stands, so Arabic runs must be
    // laid out that way too.
    TTF_SetFontDirection(font.get(), TTF_DIRECTION_LTR);
    TTF_SetFontHinting(font.get(), TTF_HINTING_LIGHT_SUBPIXEL);
    TTF_SetFontKerning(font.get(), 0);  // lines are measured by the sum of their advances
    return font;
  }

  // The cache owns the font and may close it when a later call puts in another, so use the pointer
  // at once and don't keep it.
  TTF_Font* sized(int face, bool bold, float pixelSize) {
    // Two faces and two weights fill the four places between sizes: 20.5 pixels, face 1, bold is
    // 1476 * 4 + 2 + 1 = 5907. A third face would need a wider step.
    const int key = static_cast<int>(std::lround(pixelSize * 72)) * 4 + face * 2 + bold;
    if (FontPtr* found = fonts.find(key)) return found->get();
    return fonts.put(key, open(face, bold, pixelSize), 1).get();
  }

  Glyph glyph(char32_t character, bool bold) {
    // The new entry starts with face -1, so a character that no face has is remembered as well and
    // not searched for again.
    const auto [at, isNew] = glyphs[bold].try_emplace(character);
    if (!isNew) return at->second;
    for (size_t face = 0; face < kFaces.size(); ++face) {
      TTF_Font* font = measuring[bold][face].get();
      if (!font || !TTF_GlyphIsProvided32(font, character)) continue;
      int advance = 0;
      TTF_GlyphMetrics32(font, character, nullptr, nullptr, nullptr, nullptr, &advance);
      return at->second = {static_cast<int>(face), advance / kMeasuringSize};
    }
    return {};
  }

  std::array<std::array<std::string, kFaces.size()>, 2> files;
  std::array<std::array<FontPtr, kFaces.size()>, 2> measuring;
  std::array<std::unordered_map<char32_t, Glyph>, 2> glyphs;
  LruCache<int, FontPtr> fonts{64};
};

Library& library() {
  static Library& instance = *new Library;  // the font library may be closed before statics go
  return instance;
}

// A stretch of glyphs from one face, drawn in white.
struct Piece {
  std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> glyphs;
  PixelRect area;
  uint32_t alpha(int x, int y) const {
    // The pitch counts bytes, not pixels, so the row is found before the cast to whole pixels.
    // Alpha is the top byte.
    const auto* row = static_cast<const uint8_t*>(glyphs->pixels) + static_cast<size_t>(y) * glyphs->pitch;
    return reinterpret_cast<const uint32_t*>(row)[x] >> 24;
  }
};

// The surface begins left of the pen when the first glyph reaches there.
void addPiece(std::vector<Piece>& pieces, const std::string& text, char32_t first, TTF_Font* font, Vec2 pen) {
  SDL_Surface* glyphs = TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255});
  if (!glyphs) return;
  // With the pen at 12.4 and a bearing of -2 the piece starts at 10; with a bearing of 3 it starts
  // at 12, as the surface then holds the gap itself. The pen's y is the baseline, so the ascent
  // leads up to the surface's top.
  int bearing = 0;
  TTF_GlyphMetrics32(font, first, &bearing, nullptr, nullptr, nullptr, nullptr);
  pieces.push_back({{glyphs, SDL_FreeSurface},
                    {static_cast<int>(std::lround(pen.x)) + std::min(bearing, 0),
                     static_cast<int>(std::lround(pen.y)) - TTF_FontAscent(font), glyphs->w, glyphs->h}});
}

void addLine(std::vector<Piece>& pieces, const Fonts::Line& line, float pixelSize, bool bold) {
  std::string run;
  char32_t first = 0;
  int face = -1;
  Vec2 pen = line.position, begin = pen;
  // Draws the run with the face it was gathered in, so it has to be called before `face` changes.
  const auto finish = [&] {
    if (!run.empty()) addPiece(pieces, run, first, library().sized(face, bold, pixelSize), begin);
    run.clear();
  };
  for (size_t at = 0; at < line.shown.size();) {
    const size_t start = at;
    const char32_t character = Utf8::next(line.shown, at);
    const Glyph glyph = library().glyph(character, bold);
    // A character without a glyph takes no room and doesn't break the run.
    if (glyph.face < 0) continue;
    if (glyph.face != face) finish();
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
PixelRect used(const std::vector<Piece>& pieces) {
  // The limits start crossed, so they stay so when nothing is visible and the answer is empty.
  // Right and bottom lie one past the last pixel: a lone pixel at 3, 5 gives 3, 5, 1, 1.
  int left = std::numeric_limits<int>::max(), top = left, right = std::numeric_limits<int>::min(),
      bottom = right;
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
  for (const Line& line : lines) addLine(pieces, line, pixelSize, bold);
  // The bitmap can't be made before all pieces are there, since their visible pixels decide its
  // size and place.
  const PixelRect area = used(pieces);
  if (area.empty()) return {};

  auto bitmap = std::make_shared<Bitmap>(area.width, area.height);
  // The colour's own alpha is left out here; the bitmap holds the text at full strength.
  const uint32_t full = pixelOf(color.withAlpha(1));
  for (const Piece& piece : pieces) {
    const PixelRect part = piece.area.intersect(area);
    for (int y = part.y; y < part.bottom(); ++y)
      for (int x = part.x; x < part.right(); ++x) {
        // Each pixel has three positions: x and y on the common plane, less the piece's corner in
        // the surface, less the area's corner in the bitmap.
        const uint32_t pixel = times(full, factor(piece.alpha(x - piece.area.x, y - piece.area.y)));
        uint32_t& place = bitmap->row(y - area.y)[x - area.x];
        if (pixel >> 24 > place >> 24) place = pixel;  // joined letters overlap, and must not darken there
      }
  }
  return {bitmap, area.x, area.y};
}

}  // namespace velmora
