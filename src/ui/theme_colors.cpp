/*
 * Holds the colours of the interface and finds them by number or by name. The getters take a shade
 * counted from 1 and fall back to a fixed colour outside the range. ByName splits off an opacity
 * in percent and leaves the rest to plain, which looks through the single names and then the
 * palettes. It is also stored in Color::named, through which scenes reach the same tables.
 */
#include "ui/theme_colors.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstddef>
#include <span>
#include <string>

namespace velmora::ThemeColors {
namespace {

constexpr Color rgb(int r, int g, int b, int a = 255) { return Color::fromBytes(r, g, b, a); }

// The position in these arrays is the shade's number in code and in scenes, so a new shade belongs
// at the end; one put in between would shift those after it.
constexpr Color kOrange[] = {rgb(196, 134, 0), rgb(255, 174, 0),  rgb(255, 205, 96),
                             rgb(255, 115, 7), rgb(255, 170, 0),  rgb(170, 40, 0),
                             rgb(224, 119, 5), rgb(235, 143, 13), rgb(255, 174, 0, 190)};
constexpr Color kRed[] = {rgb(230, 71, 55), rgb(214, 30, 0),  rgb(255, 125, 103),
                          rgb(97, 49, 41),  rgb(222, 74, 74), rgb(222, 75, 51)};
constexpr Color kBlue[] = {rgb(0, 170, 255), rgb(33, 167, 240), rgb(81, 185, 242),  rgb(34, 167, 240),
                           rgb(0, 166, 232), rgb(29, 164, 241), rgb(156, 210, 241), rgb(38, 136, 190),
                           rgb(17, 84, 120), rgb(140, 190, 218)};
constexpr Color kGreen[] = {rgb(93, 206, 16), rgb(150, 209, 80), rgb(132, 241, 57), rgb(151, 212, 66),
                            rgb(59, 165, 98)};
constexpr Color kGray[] = {rgb(76, 76, 76), rgb(154, 154, 154)};
constexpr Color kGold[] = {rgb(236, 201, 64), rgb(222, 177, 0), rgb(187, 144, 19), rgb(237, 206, 70)};

struct Palette {
  std::string_view name;
  std::span<const Color> shades;
};
constexpr Palette kPalettes[] = {{"orange", kOrange}, {"red", kRed},   {"blue", kBlue},
                                 {"green", kGreen},   {"gray", kGray}, {"gold", kGold}};

struct Named {
  std::string_view name;
  Color color;
};
constexpr Color kInk = rgb(11, 44, 66);
constexpr Named kNamed[] = {
    {"white", rgb(255, 255, 255)}, {"black", rgb(0, 0, 0)},        {"ink", kInk},
    {"note", rgb(122, 122, 122)},  {"ground", rgb(223, 241, 252)}, {"field", rgb(241, 247, 251)},
    {"sky", rgb(207, 232, 248)},   {"track", rgb(217, 232, 242)},  {"deep", rgb(11, 79, 128)},
    {"cream", rgb(255, 243, 214)}, {"mint", rgb(207, 240, 180)},
};

template <size_t N>
Color pick(const Color (&shades)[N], int shade, Color fallback) {
  // N comes from the array itself, so the range follows its length: gray has two shades, and 0 or
  // 3 gives the fallback.
  return shade >= 1 && shade <= static_cast<int>(N) ? shades[shade - 1] : fallback;
}

constexpr std::array<Color, 3> set(Color a, Color b, Color c) {
  // Alpha is 0 in all three, so whoever shows one of these colours must first give it an opacity.
  return {a.withAlpha(0), b.withAlpha(0), c.withAlpha(0)};
}

// As the eye weighs them, 0 to 1.
float brightness(Color color) {
  // Undoes the screen's gamma, roughly 2.2, because the weights hold for linear light only.
  const auto linear = [](float part) { return std::pow(part, 2.2f); };
  return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

std::optional<Color> plain(std::string_view name) {
  for (const auto& named : kNamed)
    if (named.name == name) return named.color;
  for (const auto& palette : kPalettes) {
    // The rest of the name must be exactly the number: "orange2" gives the second shade, while
    // "orange", "orange02" and "orange10" give nothing.
    if (!name.starts_with(palette.name)) continue;
    for (size_t i = 0; i < palette.shades.size(); ++i)
      if (name.substr(palette.name.size()) == std::to_string(i + 1)) return palette.shades[i];
  }
  return {};
}

// Scenes say colours by these names.
[[maybe_unused]] const auto inScenes = Color::named = ByName;

}  // namespace

std::optional<Color> ByName(std::string_view text) {
  // Without a slash find returns npos, which min turns into the length, so the whole text is the
  // name.
  const size_t slash = std::min(text.find('/'), text.size());
  const auto color = plain(text.substr(0, slash));
  if (!color || slash == text.size()) return color;
  // Stays -1 when no number can be read or it overflows, so "red1/" is refused below although
  // reading stops at the end.
  int percent = -1;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data() + slash + 1, end, percent);
  // Anything after the digits is refused too: "red1/50" has half opacity, "red1/50%" is no colour.
  if (read.ptr != end || percent < 0 || percent > 100) return {};
  return color->withAlpha(static_cast<float>(percent) / 100);
}

// Contrast with white is 1.05 / (brightness + 0.05), which is 3 at 0.3. The second orange has
// about 0.52 and so gets ink.
Color TextOn(Color ground) {
  constexpr float kPale = 0.3f;  // white on it has a contrast below 3, too little even for large letters
  return brightness(ground) > kPale ? kInk : Color();
}

Color GetOrange(int shade) { return pick(kOrange, shade, rgb(1, 0, 1)); }

Color GetRed(int shade) { return pick(kRed, shade, rgb(255, 0, 0)); }

Color GetBlue(int shade) { return pick(kBlue, shade, rgb(0, 0, 255)); }

Color GetGreen(int shade) { return pick(kGreen, shade, rgb(0, 170, 255)); }

// Only shade 1 is see-through, 51 of 255 being a fifth; other numbers give the opaque colour.
Color GetWhite(int shade) { return rgb(255, 255, 255, shade == 1 ? 51 : 255); }
Color GetBlack(int shade) { return rgb(0, 0, 0, shade == 1 ? 53 : 255); }

Color GetGray(int shade) { return pick(kGray, shade, rgb(150, 151, 150)); }

Color GetGold(int shade) { return pick(kGold, shade, rgb(225, 180, 39)); }

// Built at compile time, so other static objects may read it while they are being set up.
constinit const std::array<std::array<Color, 3>, 13> CategoryPalettes = {{
    set(rgb(51, 102, 153), rgb(102, 102, 102), rgb(153, 153, 153)),
    set(rgb(51, 51, 153), rgb(51, 102, 204), rgb(0, 51, 153)),
    set(rgb(63, 95, 95), rgb(60, 90, 100), rgb(47, 79, 79)),
    set(rgb(102, 51, 153), rgb(0, 30, 150), rgb(0, 153, 102)),
    set(rgb(105, 45, 172), rgb(157, 83, 142), rgb(52, 172, 175)),
    set(rgb(2, 132, 130), rgb(122, 186, 122), rgb(183, 110, 184)),
    set(rgb(236, 208, 120), rgb(217, 91, 67), rgb(192, 41, 66)),
    set(rgb(244, 179, 108), rgb(233, 60, 119), rgb(200, 50, 50)),
    set(rgb(252, 145, 58), rgb(255, 200, 45), rgb(255, 78, 80)),
    set(rgb(106, 74, 60), rgb(204, 51, 63), rgb(235, 104, 65)),
    set(rgb(73, 10, 61), rgb(189, 21, 80), rgb(233, 127, 2)),
    set(rgb(11, 72, 107), rgb(121, 189, 154), rgb(59, 134, 134)),
    set(rgb(255, 102, 0), rgb(105, 45, 172), rgb(0, 153, 51)),
}};

}  // namespace velmora::ThemeColors
