#include "engine/drawing/text_layout.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <functional>

#include "core/text/display_text.h"
#include "core/text/persian_text_rules.h"
#include "core/text/utf8.h"
#include "engine/drawing/fonts.h"

namespace velmora {
namespace {

using DisplayText::Glyph;

constexpr float kLineHeight = Fonts::ascent + Fonts::descent;  // in ems
constexpr float kTolerance = 0.01f;  // a box of exactly the preferred size is large enough

struct Break {
  std::vector<uint32_t> starts;
  float width = 0;         // of the longest line, in ems
  bool splitWord = false;  // a word was wider than a whole line
};

// Ends lines at line feeds and, where one would grow beyond `limit` ems, at its last space.
Break breakLines(const std::vector<Glyph>& glyphs, size_t end, bool bold, float limit) {
  Break result{{0}};
  float width = 0;       // of the line so far
  float word = 0;        // of its last word
  float beforeWord = 0;  // of what lies before that word, without the spaces between
  uint32_t wordStart = 0;
  const auto finish = [&](uint32_t next, float lineWidth) {
    result.starts.push_back(next);
    result.width = std::max(result.width, lineWidth);
  };
  for (size_t i = 0; i < glyphs.size(); ++i) {
    const auto [code, offset] = glyphs[i];
    const uint32_t next = i + 1 < glyphs.size() ? glyphs[i + 1].offset : static_cast<uint32_t>(end);
    if (code == '\n') {
      finish(next, width);
      width = word = beforeWord = 0;
      wordStart = next;
      continue;
    }
    const float advance = Fonts::advance(code, bold);
    if (code == ' ') {
      if (word > 0) beforeWord = width;
      width += advance;
      word = 0;
      wordStart = next;
      continue;
    }
    if (width + advance > limit && advance > 0) {
      if (wordStart > result.starts.back()) {
        finish(wordStart, beforeWord);
        width = word;
      } else if (word > 0) {
        finish(offset, width);
        width = word = 0;
        wordStart = offset;
        result.splitWord = true;
      }
    }
    width += advance;
    word += advance;
  }
  result.width = std::max(result.width, width);
  return result;
}

float heightOf(size_t lines, const TextStyle& style) {
  return kLineHeight * style.size * (1 + static_cast<float>(lines - 1) * style.lineSpacing);
}

float limitOf(const TextStyle& style, float width) {
  return style.wrap ? (width + kTolerance) / style.size : std::numeric_limits<float>::infinity();
}

void fit(TextStyle& style, const std::vector<Glyph>& glyphs, size_t end, Vec2 box) {
  for (style.size = std::floor(style.maxSize); style.size > style.minSize; --style.size) {
    const Break broken = breakLines(glyphs, end, style.bold, limitOf(style, box.x));
    if (!broken.splitWord && broken.width * style.size <= box.x + kTolerance &&
        heightOf(broken.starts.size(), style) <= box.y + kTolerance)
      return;
  }
  style.size = style.minSize;
}

// The longest beginning of a line that leaves room for three dots, with them.
std::string shorten(std::string_view text, const std::vector<Glyph>& glyphs, const TextStyle& style,
                    float width) {
  const float room = width / style.size - 3 * Fonts::advance('.', style.bold);
  float used = 0;
  size_t end = 0;
  for (const auto& [code, offset] : glyphs) {
    end = offset;
    used += Fonts::advance(code, style.bold);
    if (used > room) break;
  }
  while (end > 0 && text[end - 1] == ' ') --end;
  return std::string(text.substr(0, end)) + "...";
}

float measure(std::string_view shown, bool bold) {
  float width = 0;
  for (size_t at = 0; at < shown.size();) width += Fonts::advance(Utf8::next(shown, at), bold);
  return width;
}

std::vector<std::string> split(const std::string& text) {
  std::vector<std::string> lines;
  for (size_t start = 0;;) {
    const size_t end = text.find('\n', start);
    lines.push_back(text.substr(start, end - start));
    if (end == text.npos) return lines;
    start = end + 1;
  }
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 box) : text_(text), style_(style) {
  static std::atomic<uint64_t> last = 0;
  id_ = ++last;

  const std::vector<Glyph> glyphs = DisplayText::glyphs(text, style.preserveNumbers);
  if (style.bestFit) fit(style_, glyphs, text.size(), box);
  const Break broken = breakLines(glyphs, text.size(), style.bold, limitOf(style_, box.x));
  if (style.truncate && !style.wrap && broken.width * style_.size > box.x + kTolerance) {
    TextStyle cut = style_;
    cut.truncate = cut.bestFit = false;
    lines_ = TextLayout(shorten(text, glyphs, style_, box.x), cut, box).lines_;
    return;
  }
  const std::vector<uint32_t>& starts = broken.starts;
  const std::vector<std::string> shown = split(DisplayText::shown(text, starts, style.preserveNumbers));
  for (size_t i = 0; i < std::min(starts.size(), shown.size()); ++i)
    lines_.push_back({starts[i], shown[i], {}, measure(shown[i], style.bold) * style_.size});
  if (style.truncate)
    while (lines_.size() > 1 && height() > box.y + kTolerance) lines_.pop_back();
  place(box);
}

void TextLayout::place(Vec2 box) {
  const auto share = [](auto side) { return static_cast<float>(side) / 2; };  // 0, one half or 1
  float baseline = (box.y - height()) * share(style_.vertical) + Fonts::ascent * style_.size;
  for (Line& line : lines_) {
    line.position = {(box.x - line.width) * share(style_.horizontal), baseline};
    baseline += kLineHeight * style_.size * style_.lineSpacing;
  }
}

std::string TextLayout::shown() const {
  std::string result;
  for (const Line& line : lines_) result += (&line == &lines_.front() ? "" : "\n") + line.shown;
  return result;
}

float TextLayout::width() const {
  float widest = 0;
  for (const Line& line : lines_) widest = std::max(widest, line.width);
  return widest;
}

float TextLayout::height() const { return lines_.empty() ? 0 : heightOf(lines_.size(), style_); }

Vec2 TextLayout::preferredSize(std::string_view text, const TextStyle& style, float maxWidth) {
  const Break broken = breakLines(DisplayText::glyphs(text, style.preserveNumbers), text.size(), style.bold,
                                  limitOf(style, maxWidth));
  return {broken.width * style.size, heightOf(broken.starts.size(), style)};
}

namespace {

bool readsLeftwards(char32_t code) {
  const bool digit = (code >= 0x660 && code <= 0x669) || (code >= 0x6F0 && code <= 0x6F9);
  return !digit && ((code >= 0x590 && code < 0x800) || (code >= 0xFB1D && code <= 0xFDFF) ||
                    (code >= 0xFE70 && code <= 0xFEFF));
}

// How many glyphs of the text, from `from` on, stand in reading order at the end of what is left of the drawn
// line.
size_t rightwards(const std::vector<Glyph>& glyphs, size_t from, const std::u32string& drawn, size_t left) {
  for (size_t length = std::min(glyphs.size() - from, left); length > 1; --length) {
    bool same = true;
    for (size_t i = 0; same && i < length; ++i) {
      const char32_t code = glyphs[from + i].code;
      same = !readsLeftwards(code) && code == drawn[left - length + i];
    }
    if (same) return length;
  }
  return 1;
}

// Of a line that is read from the left: the side of each glyph where the cursor stands before it, and the
// line's end. Rows of Arabic letters in it stand the other way round.
std::vector<float> stopsFromTheLeft(const std::vector<Glyph>& glyphs, float left,
                                    const std::function<float(char32_t)>& advance) {
  std::vector<float> stops;
  for (size_t at = 0; at < glyphs.size();) {
    size_t end = at;
    while (end < glyphs.size() && readsLeftwards(glyphs[end].code)) ++end;
    const float sign = end > at ? -1 : 1;
    end = std::max(end, at + 1);
    float right = left;
    for (size_t i = at; i < end; ++i) right += advance(glyphs[i].code);
    for (float x = sign < 0 ? right : left; at < end; ++at) {
      stops.push_back(x);
      x += sign * advance(glyphs[at].code);
    }
    left = right;
  }
  stops.push_back(left);
  return stops;
}

}  // namespace

// The drawn line, from its right end, holds the text's glyphs in reading order, but runs of Latin letters and
// digits stand the other way round.
std::vector<TextLayout::Stop> TextLayout::stops(size_t index) const {
  const Line& line = lines_[index];
  const size_t end = index + 1 < lines_.size() ? lines_[index + 1].start : text_.size();
  std::u32string drawn;
  for (size_t at = 0; at < line.shown.size();) drawn += Utf8::next(line.shown, at);
  std::vector<Glyph> glyphs;
  for (const Glyph& glyph : DisplayText::glyphs(text_, style_.preserveNumbers))
    if (glyph.offset >= line.start && glyph.offset < end && glyph.code != 0 && glyph.code != '\n')
      glyphs.push_back(glyph);

  const bool feed = end > line.start && text_[end - 1] == '\n';
  const auto last = static_cast<uint32_t>(end - feed);
  const auto advance = [&](char32_t code) { return Fonts::advance(code, style_.bold) * style_.size; };

  std::vector<Stop> result;
  if (PersianTextRules::IsEnglishAroundArabic(text_)) {
    const std::vector<float> all = stopsFromTheLeft(glyphs, line.position.x, advance);
    for (size_t i = 0; i < glyphs.size(); ++i) result.push_back({glyphs[i].offset, all[i]});
    result.push_back({last, all.back()});
    return result;
  }
  float right = line.position.x + line.width;  // of what isn't matched yet
  size_t left = drawn.size();
  float after = style_.horizontal == TextStyle::Horizontal::Left ? line.position.x : right;
  for (size_t i = 0; i < glyphs.size() && left > 0;) {
    const size_t length = rightwards(glyphs, i, drawn, left);
    float begin = right;
    for (size_t j = 0; j < length; ++j) begin -= advance(drawn[left - 1 - j]);
    const bool leftwards = length == 1 && (readsLeftwards(glyphs[i].code) || glyphs.size() > 1);
    float x = leftwards ? right : begin;
    for (size_t j = 0; j < length; ++j) {
      result.push_back({glyphs[i + j].offset, x});
      x += (leftwards ? -1 : 1) * advance(drawn[left - length + j]);
    }
    after = x;
    right = begin;
    left -= length;
    i += length;
  }
  result.push_back({last, after});
  return result;
}

Rect TextLayout::cursor(uint32_t offset) const {
  if (lines_.empty()) return {};
  size_t index = lines_.size() - 1;
  while (index > 0 && lines_[index].start > offset) --index;
  const std::vector<Stop> all = stops(index);
  const auto at = std::ranges::find_if(all, [&](const Stop& stop) { return stop.offset >= offset; });
  const float x = at == all.end() ? all.back().x : at->x;
  return {x, lines_[index].position.y - Fonts::ascent * style_.size, 0, kLineHeight * style_.size};
}

uint32_t TextLayout::offsetAt(Vec2 point) const {
  if (lines_.empty()) return 0;
  size_t index = 0;
  while (index + 1 < lines_.size() && point.y > lines_[index].position.y + Fonts::descent * style_.size)
    ++index;
  std::vector<Stop> all = stops(index);
  // The end of a wrapped line is the start of the next one, and there the cursor would be seen.
  if (index + 1 < lines_.size() && all.size() > 1 && all.back().offset == lines_[index + 1].start)
    all.pop_back();
  return std::ranges::min_element(all, {}, [&](const Stop& stop) { return std::abs(stop.x - point.x); })
      ->offset;
}

}  // namespace velmora
