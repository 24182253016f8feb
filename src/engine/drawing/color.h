#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace velmora {

// One part of a colour. It holds 0 to 1, whatever is written to it: 255 is full, like 1.
class Channel {
 public:
  constexpr Channel(float value = 0) : value_(value > 0 ? (value < 1 ? value : 1) : 0) {}
  constexpr operator float() const { return value_; }
  constexpr uint8_t byte() const { return static_cast<uint8_t>(value_ * 255 + 0.5f); }

 private:
  float value_;
};

struct Color {
  Channel r = 1;
  Channel g = 1;
  Channel b = 1;
  Channel a = 1;

  static constexpr Color fromBytes(int r, int g, int b, int a = 255) {
    return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
  }
  // "#rrggbb" or "#rrggbbaa", in either case; none for anything else.
  static constexpr std::optional<Color> parse(std::string_view text);
  // The game's own names for colours. What scenes and text styles say is read by both.
  static inline std::optional<Color> (*named)(std::string_view name) = nullptr;
  static std::optional<Color> read(std::string_view text);

  constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend constexpr bool operator==(const Color& x, const Color& y) {
    return x.r == y.r && x.g == y.g && x.b == y.b && x.a == y.a;
  }
};

constexpr std::optional<Color> Color::parse(std::string_view text) {
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
  uint32_t value = 0;
  for (char c : text.substr(1)) {
    const int digit = c >= '0' && c <= '9'   ? c - '0'
                      : c >= 'a' && c <= 'f' ? c - 'a' + 10
                      : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                             : -1;
    if (digit < 0) return std::nullopt;
    value = value << 4 | static_cast<uint32_t>(digit);
  }
  if (text.size() == 7) value = value << 8 | 0xff;
  return fromBytes(value >> 24, value >> 16 & 0xff, value >> 8 & 0xff, value & 0xff);
}

inline std::optional<Color> Color::read(std::string_view text) {
  const auto color = parse(text);
  return color || !named ? color : named(text);
}

}  // namespace velmora
