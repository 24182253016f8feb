#pragma once
#include <array>
#include <optional>
#include <string_view>

#include "engine/drawing/color.h"

// The colours that code sets, by palette and shade. A shade that a palette lacks gives its fallback, as 0
// does. docs/looks.md says what the common ones are for.
namespace velmora::ThemeColors {

Color GetOrange(int shade);
Color GetRed(int shade);
Color GetBlue(int shade);
Color GetGreen(int shade);
Color GetWhite(int shade);
Color GetBlack(int shade);
Color GetGray(int shade);
Color GetGold(int shade);

// Sets of three that go well together. Fully transparent: screens fade them in.
extern const std::array<std::array<Color, 3>, 13> CategoryPalettes;

// As scenes write it: "blue9", the ninth shade of blue, "white", "white/25" with an opacity in per cent.
std::optional<Color> ByName(std::string_view text);

// White, or ink where white could hardly be read: for text on a category's colour.
Color TextOn(Color ground);

// Of a menu item whose button keeps its own colour.
inline constexpr Color NoColor{0, 0, 0, 0};

}  // namespace velmora::ThemeColors
