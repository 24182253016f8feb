#pragma once
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/transform.h"

namespace velmora {

struct TextStyle {
  enum class Horizontal { Left, Centre, Right };
  enum class Vertical { Upper, Middle, Lower };

  float size = 36;  // of the letters, in units
  bool bold = false;
  Horizontal horizontal = Horizontal::Centre;
  Vertical vertical = Vertical::Middle;
  float lineSpacing = 1;
  bool wrap = true;       // otherwise only line feeds end a line
  bool truncate = false;  // leaves out what doesn't fit: lower lines or, without wrap, the line's end (...)
  bool bestFit = false;   // takes the largest whole size from minSize to maxSize at which everything fits
  float minSize = 10;
  float maxSize = 40;
  bool preserveNumbers = false;  // keeps ASCII digits; otherwise they follow the language

  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A stored text laid out in a rectangle, ready to be drawn. It stays as it is when the language changes: make
// a new one.
class TextLayout {
 public:
  struct Line {
    uint32_t start = 0;  // offset in the stored text of the line's first character
    std::string shown;   // in drawing order
    Vec2 position;       // left end of its baseline, from the rectangle's top left
    float width = 0;
  };

  TextLayout() = default;  // of nothing: no lines
  TextLayout(std::string_view text, const TextStyle& style, Vec2 box);

  const std::vector<Line>& lines() const { return lines_; }  // one at least, also for an empty text
  std::string shown() const;                  // what is drawn, with a line feed between the lines
  float size() const { return style_.size; }  // of the letters; best fit may have changed it
  bool bold() const { return style_.bold; }
  float width() const;                 // of the longest line
  float height() const;                // of all lines
  uint64_t id() const { return id_; }  // the same for copies, otherwise never used again

  // An input field's cursor, from the rectangle's top left: a rectangle without width before the character at
  // this offset of the stored text; and the offset that a touch at a point means.
  Rect cursor(uint32_t offset) const;
  uint32_t offsetAt(Vec2 point) const;
  // Whether the paragraph there is read from the right, whatever its numbers and Latin words are.
  bool isFromTheRight(uint32_t offset) const;

  // The size that the text would like, broken into lines only where it would be wider than `maxWidth`.
  static Vec2 preferredSize(std::string_view text, const TextStyle& style,
                            float maxWidth = std::numeric_limits<float>::infinity());

 private:
  struct Stop {
    uint32_t offset;
    float x;
  };
  std::vector<Stop> stops(size_t line) const;  // where the cursor can stand in that line
  void place(Vec2 box);

  std::string text_;
  TextStyle style_;
  std::vector<Line> lines_;
  uint64_t id_ = 0;
};

}  // namespace velmora
