/*
 * Breaks a stored text into lines, places them in a box and translates between offsets in the text
 * and points on the screen. The constructor gets the glyphs, finds the size if it may choose,
 * breaks the lines, turns them into drawing order and places them. Widths are reckoned in ems
 * while breaking, so they become units only when multiplied by the letters' size. The cursor
 * methods work from `stops`, which computes a line's cursor places anew from the stored text.
 */
#include "engine/drawing/text_layout.h"

#include <unicode/ubidi.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "core/text/display_text.h"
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
  // The first line starts at 0 even in an empty text, so there is always at least one start.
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
      // Only the first of several spaces sets this, so the blanks at which a line is broken don't
      // count towards its width.
      if (word > 0) beforeWord = width;
      width += advance;
      word = 0;
      wordStart = next;
      continue;
    }
    // A glyph without width never begins a line; it stays with the one before it.
    if (width + advance > limit && advance > 0) {
      // The line has a space before this word, so the whole word moves down. With a limit of 10
      // and letters and spaces 1 wide, "hello world" overflows at the d: the first line ends 5
      // wide, the next starts at offset 6 with the 4 letters so far.
      if (wordStart > result.starts.back()) {
        finish(wordStart, beforeWord);
        width = word;
      } else if (word > 0) {
        // The word fills the line from its start, so it is split before this glyph. If there is no
        // word yet, the glyph stays although it is too wide; otherwise a narrow box would never
        // get past it.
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
  // The first line counts in full and each further one by the spacing: three lines at 1.5 are 1 +
  // 2 * 1.5 = 4 line heights. There must be at least one line, as the unsigned subtraction would
  // wrap around at zero.
  return kLineHeight * style.size * (1 + static_cast<float>(lines - 1) * style.lineSpacing);
}

float limitOf(const TextStyle& style, float width) {
  return style.wrap ? (width + kTolerance) / style.size : std::numeric_limits<float>::infinity();
}

void fit(TextStyle& style, const std::vector<Glyph>& glyphs, size_t end, Vec2 box) {
  // Each size needs its own breaking, since the limit in ems changes with it: a box of 360 holds 9
  // ems at size 40 and 10 at 36. The smallest size is taken without a test, even if words are
  // split or the text sticks out.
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
    // Set before the glyph is counted, so that the end lies in front of the first one that doesn't
    // fit.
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
    // Without a further line feed the length is huge, and `substr` stops at the end of the text. A
    // line feed at the very end gives an empty last line.
    lines.push_back(text.substr(start, end - start));
    if (end == text.npos) return lines;
    start = end + 1;
  }
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 box) : text_(text), style_(style) {
  // Counting starts at 1, so that 0 is left to layouts of nothing; being atomic, it gives no
  // number twice even across threads.
  static std::atomic<uint64_t> last = 0;
  id_ = ++last;

  const std::vector<Glyph> glyphs = DisplayText::glyphs(text, style.preserveNumbers);
  if (style.bestFit) fit(style_, glyphs, text.size(), box);
  const Break broken = breakLines(glyphs, text.size(), style.bold, limitOf(style_, box.x));
  if (style.truncate && !style.wrap && broken.width * style_.size > box.x + kTolerance) {
    TextStyle cut = style_;
    // With both off, the inner layout neither shortens again nor changes the size found above.
    // Only its lines are taken, so this layout keeps the full text and its own id.
    cut.truncate = cut.bestFit = false;
    lines_ = TextLayout(shorten(text, glyphs, style_, box.x), cut, box).lines_;
    return;
  }
  const std::vector<uint32_t>& starts = broken.starts;
  const std::vector<std::string> shown = split(DisplayText::shown(text, starts, style.preserveNumbers));
  // Widths are measured on what is shown, which can differ from the stored text, for instance in
  // its digits.
  for (size_t i = 0; i < std::min(starts.size(), shown.size()); ++i)
    lines_.push_back({starts[i], shown[i], {}, measure(shown[i], style.bold) * style_.size});
  // The first line stays even if the box is too low for it.
  if (style.truncate)
    while (lines_.size() > 1 && height() > box.y + kTolerance) lines_.pop_back();
  place(box);
}

void TextLayout::place(Vec2 box) {
  const auto share = [](auto side) { return static_cast<float>(side) / 2; };  // 0, one half or 1
  // This relies on the order of the enum values. A text 60 high in the middle of a box of 100
  // starts at 40 / 2 = 20; one that is too high gets a negative start and sticks out equally above
  // and below.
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
  // The same breaking as in the constructor, so a box of this size gives the same lines. Best fit
  // isn't considered; the style's own size counts.
  const Break broken = breakLines(DisplayText::glyphs(text, style.preserveNumbers), text.size(), style.bold,
                                  limitOf(style, maxWidth));
  return {broken.width * style.size, heightOf(broken.starts.size(), style)};
}

std::vector<TextLayout::Stop> TextLayout::stops(size_t index) const {
  const Line& line = lines_[index];
  const bool last = index + 1 == lines_.size();
  auto end = last ? static_cast<uint32_t>(text_.size()) : lines_[index + 1].start;
  // Levels depend on the whole paragraph, so they are found for the full text before the line's
  // part is picked out.
  const std::vector<Glyph> all = DisplayText::glyphs(text_, style_.preserveNumbers);
  const std::vector<uint8_t> allLevels = DisplayText::levels(text_, all, style_.preserveNumbers);
  std::vector<Glyph> glyphs;
  std::vector<uint8_t> levels;
  for (size_t i = 0; i < all.size(); ++i) {
    if (all[i].offset < line.start || all[i].offset >= end || all[i].code == 0 || all[i].code == '\n')
      continue;
    glyphs.push_back(all[i]);
    levels.push_back(allLevels[i]);
  }
  // The last stop of such a line lies before its line feed, which is a single byte.
  if (end > line.start && text_[end - 1] == '\n') {
    --end;
  } else if (!last) {
    // The blanks at which a line was broken aren't drawn.
    for (; !glyphs.empty() && glyphs.back().code == ' '; glyphs.pop_back()) end = glyphs.back().offset;
  }

  std::vector<int32_t> order(glyphs.size());  // from the left
  // Gives for each place from the left the index of the glyph there. The levels may outnumber the
  // glyphs after blanks were dropped, so the count comes from `order`.
  ubidi_reorderVisual(levels.data(), static_cast<int32_t>(order.size()), order.data());
  std::vector<Stop> result(glyphs.size());
  float left = line.position.x, behind = left;
  for (const int32_t at : order) {
    const float right = left + Fonts::advance(glyphs[at].code, style_.bold) * style_.size;
    // A glyph with an odd level is read from the right, so the cursor before it stands at its
    // right edge. Three such glyphs, each 10 wide from 0 on, have their stops at 30, 20 and 10,
    // and the end of the line is at 0.
    const bool leftwards = levels[at] % 2 == 1;
    result[at] = {glyphs[at].offset, leftwards ? right : left};
    if (at + 1 == static_cast<int32_t>(glyphs.size())) behind = leftwards ? left : right;
    left = right;
  }
  // This stop is there even for an empty line, so the callers always find at least one.
  result.push_back({end, behind});
  return result;
}

Rect TextLayout::cursor(uint32_t offset) const {
  if (lines_.empty()) return {};
  size_t index = lines_.size() - 1;
  while (index > 0 && lines_[index].start > offset) --index;
  const std::vector<Stop> all = stops(index);
  // An offset without a stop of its own goes to the next one, and one beyond the line's stops,
  // such as that of a dropped blank, to the last.
  const auto at = std::ranges::find_if(all, [&](const Stop& stop) { return stop.offset >= offset; });
  const float x = at == all.end() ? all.back().x : at->x;
  return {x, lines_[index].position.y - Fonts::ascent * style_.size, 0, kLineHeight * style_.size};
}

uint32_t TextLayout::offsetAt(Vec2 point) const {
  if (lines_.empty()) return 0;
  size_t index = 0;
  // Points above the text belong to the first line and those below it to the last.
  while (index + 1 < lines_.size() && point.y > lines_[index].position.y + Fonts::descent * style_.size)
    ++index;
  std::vector<Stop> all = stops(index);
  // The end of a wrapped line is the start of the next one, and there the cursor would be seen.
  if (index + 1 < lines_.size() && all.size() > 1 && all.back().offset == lines_[index + 1].start)
    all.pop_back();
  return std::ranges::min_element(all, {}, [&](const Stop& stop) { return std::abs(stop.x - point.x); })
      ->offset;
}

bool TextLayout::isFromTheRight(uint32_t offset) const {
  const std::vector<Glyph> glyphs = DisplayText::glyphs(text_, style_.preserveNumbers);
  const std::vector<uint8_t> levels = DisplayText::levels(text_, glyphs, style_.preserveNumbers);
  constexpr uint8_t kDeepest = 2;
  uint8_t own = kDeepest;  // that of the paragraph, in which all others lie
  for (size_t i = 0; i < glyphs.size(); ++i) {
    if (glyphs[i].code == '\n') {
      // A line feed still belongs to the paragraph that it ends; an earlier one starts the search
      // afresh.
      if (glyphs[i].offset >= offset) break;
      own = kDeepest;
    } else if (glyphs[i].code) {
      own = std::min(own, levels[i]);
    }
  }
  // The lowest level decides: 1 and 2, words from the right with a number, give 1 and so true; 0
  // and 1 give 0. A paragraph without glyphs keeps 2 and counts as read from the left.
  return own % 2 == 1;
}

}  // namespace velmora
