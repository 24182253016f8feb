/*
 * Lays out Arabic, Latin and mixed texts and checks the measures, line breaks, cut texts and
 * cursor places that come back. Where the shape of the letters matters, Ink draws the text into a
 * window off screen and turns the pixels into a grid of ink and no ink. The other tests ask
 * TextLayout itself, often comparing one layout with a second one of another style or box. Offsets
 * count bytes of UTF-8, not letters. The cursor tests set the global language, which decides the
 * direction of mixed texts, and leave it at Arabic.
 */
#include "engine/drawing/text_layout.h"

#include "core/localization.h"
#include "drawing_fixture.h"
#include "engine/drawing/bitmap.h"
#include "engine/drawing/fonts.h"

namespace velmora {
namespace {

constexpr const char* kQuestion = "ما هو أكبر كوكب في المجموعة الشمسية؟ أجب خلال 15 ثانية من فضلك.";

// Where a drawn line has ink, in its own box.
struct Ink {
  std::vector<std::vector<bool>> rows;

  // Draws the text at the top left corner in a box of its preferred size and reads the pixels
  // back. The text has to fit on the screen, as the index below isn't checked.
  explicit Ink(const std::string& text, const TextStyle& style = {100}) {
    const auto window = Window::offScreen();
    const Vec2 size = TextLayout::preferredSize(text, style);
    window->beginFrame().text(TextLayout(text, style, size), {0, 0}, {});
    const Window::Capture screen = window->capture();
    for (int y = 0; y < static_cast<int>(size.y); ++y) {
      rows.emplace_back();
      // A pixel has three bytes, and the first alone decides: above 100 it counts as ink, so faint
      // edges are left out.
      for (int x = 0; x < static_cast<int>(size.x); ++x)
        rows.back().push_back(screen.rgb[(static_cast<size_t>(y) * screen.width + x) * 3] > 100);
    }
  }
  // Taken from the first row, so the box must be at least one pixel high.
  int width() const { return static_cast<int>(rows[0].size()); }
  // Height of the topmost ink between two columns, from the box's bottom.
  int heightBetween(int left, int right) const {
    // Rows run from the top down, so the first hit is the highest. With 100 rows and ink first in
    // row 30 the result is 70; without ink it is 0.
    for (size_t y = 0; y < rows.size(); ++y)
      for (int x = left; x < right; ++x)
        if (rows[y][x]) return static_cast<int>(rows.size() - y);
    return 0;
  }
  int longestStroke() const {
    int longest = 0;
    // The run grows by one with each inked pixel and falls back to 0 at a gap.
    for (const auto& row : rows)
      for (int x = 0, run = 0; x < width(); ++x) longest = std::max(longest, run = row[x] ? run + 1 : 0);
    return longest;
  }
};

}  // namespace

TEST(TextLayout, DrawsArabicLettersJoinedAndFromTheRight) {
  const Ink joined("سسس");
  // Joined letters share one stroke along the line, while separate ones would leave gaps between
  // shorter strokes.
  EXPECT_GT(joined.longestStroke(), joined.width() / 4);
  EXPECT_LT(Ink("سسس").width(), Ink("س س س").width());

  // Alef is the tall letter. As the first of the text it must rise in the right quarter, as the
  // last in the left one.
  const Ink tallFirst("ابب"), tallLast("ببا");
  EXPECT_GT(tallFirst.heightBetween(tallFirst.width() * 3 / 4, tallFirst.width()),
            tallFirst.heightBetween(0, tallFirst.width() / 2) + 20);
  EXPECT_GT(tallLast.heightBetween(0, tallLast.width() / 4),
            tallLast.heightBetween(tallLast.width() / 2, tallLast.width()) + 20);
}

// Latin letters, digits and signs come from another font than Arabic ones, on the same baseline.
TEST(TextLayout, DrawsWhatTheArabicFontLacks) {
  for (const char* text : {"l", "?", "(", "%", "/", "ب (l) ب", "٣", "3", "√", "★", "中"}) {
    const Ink ink(text);
    EXPECT_GT(ink.heightBetween(0, ink.width()), 60) << text;
  }
  // The line runs from the right, so the 'l' that is written last stands in the leftmost columns.
  // Equal heights mean an equal baseline.
  EXPECT_EQ(Ink("ب l").heightBetween(0, 40), Ink("l").heightBetween(0, 20));
  EXPECT_GT(TextLayout::preferredSize("\U00010330", {}).x, 0) << "a box for a missing character";
  EXPECT_EQ(TextLayout::preferredSize("\u2060\uFE0F", {}).x, 0) << "none for what can't be seen";
  // The two marks behind the digit must not add any width.
  EXPECT_EQ(TextLayout::preferredSize("1\uFE0F\u20E3", {}).x, TextLayout::preferredSize("1", {}).x);
}

TEST(TextLayout, DrawsEmojiInTheirColours) {
  const auto drawn = Fonts::draw({{"\U0001F600", {0, 50}}}, 40, false, Color());
  ASSERT_TRUE(drawn.pixels);
  EXPECT_NEAR(drawn.pixels->width(), 48, 1);
  // Red is in bits 16 to 23 and blue in the lowest eight, so much red with little blue is yellow
  // or near it.
  const uint32_t cheek = drawn.pixels->row(24)[4];
  EXPECT_GT(cheek >> 16 & 0xff, 200u);
  EXPECT_LT(cheek & 0xff, 128u) << "yellow";
}

TEST(TextLayout, BreaksAtSpacesWhereTheJoinedLineWouldBeTooWide) {
  const TextStyle style{40};
  const TextLayout layout(kQuestion, style, {500, 400});
  ASSERT_GT(layout.lines().size(), 1u);
  EXPECT_EQ(layout.lines()[0].start, 0u);
  const std::string text = kQuestion;
  for (size_t i = 0; i < layout.lines().size(); ++i) {
    const auto& line = layout.lines()[i];
    EXPECT_LE(line.width, 500.1f);
    if (i == 0) continue;
    // A line starts right behind the space at which the text was broken.
    EXPECT_EQ(text[line.start - 1], ' ');
    // The line before had no room for this one's first word.
    const std::string word = text.substr(line.start, text.find(' ', line.start) - line.start);
    // Lines are filled as far as they go: with a space and the next word, the one before would be
    // wider than 500.
    EXPECT_GT(layout.lines()[i - 1].width + TextLayout::preferredSize(" " + word, style).x, 500);
  }
  // Two line breaks in a row leave an empty line between them, which counts too.
  EXPECT_EQ(TextLayout("a\n\nb", style, {500, 400}).lines().size(), 3u);
  EXPECT_GT(TextLayout("WWWWWWWWWWWWWWWWWWWWWWWW", style, {300, 400}).lines().size(), 1u)
      << "a word without spaces";
}

// Measuring and laying out must agree to the last fraction. If the measured box were a little too
// small, the text would wrap once more or lose a line to truncation.
TEST(TextLayout, ABoxOfThePreferredSizeIsLargeEnough) {
  for (const char* text : {kQuestion, "Velmora 12", "ب"})
    for (const float width : {1e6f, 610.0f, 333.0f}) {
      // The first width is large enough for one line, the other two make the long question wrap.
      const Vec2 size = TextLayout::preferredSize(text, {37}, width);
      TextStyle style{37};
      const size_t lines = TextLayout(text, style, {width, 1000}).lines().size();
      style.truncate = true;
      EXPECT_EQ(TextLayout(text, style, size).lines().size(), lines) << text << " " << width;
    }
}

TEST(TextLayout, FitsAndTruncatesInHeight) {
  TextStyle style{60};
  EXPECT_GT(TextLayout(kQuestion, style, {400, 200}).height(), 200);
  style.truncate = true;
  EXPECT_LE(TextLayout(kQuestion, style, {400, 200}).height(), 200);
  // The box is lower than a single line of size 60, and one is kept all the same.
  EXPECT_EQ(TextLayout(kQuestion, style, {400, 5}).lines().size(), 1u) << "something always shows";
  style.bestFit = true;
  style.maxSize = 60;
  const TextLayout fitted(kQuestion, style, {400, 200});
  EXPECT_LT(fitted.size(), 60);
  EXPECT_LE(fitted.height(), 200);
  // The fitted text equals the one laid out at that size without truncation, so it fits because it
  // is smaller and not because it was cut.
  EXPECT_EQ(fitted.shown(), TextLayout(kQuestion, TextStyle{fitted.size()}, {400, 200}).shown())
      << "nothing left out";
  EXPECT_GT(TextLayout(kQuestion, TextStyle{fitted.size() + 1}, {400, 200}).height(), 200)
      << "the next size is too large";
}

TEST(TextLayout, ALineThatIsTooLongEndsWithDots) {
  TextStyle style{40};
  style.wrap = false;
  style.truncate = true;
  for (const char* name : {"WWWWWWWWWWWWWWWW", "Salma of the long, long name", kQuestion}) {
    const TextLayout cut(name, style, {300, 60});
    EXPECT_LE(cut.width(), 300) << name;
    // The cut must not come too early: at least four fifths of the 300 units stay in use.
    EXPECT_GT(cut.width(), 240) << name;
    EXPECT_NE(cut.shown().find("..."), std::string::npos) << name;
    const TextLayout whole(name, style, TextLayout::preferredSize(name, style));
    EXPECT_EQ(whole.shown().find("..."), std::string::npos) << name;
  }
}

TEST(TextLayout, ATapBesideAWrappedLineStaysInIt) {
  for (const char* text : {"كلمة بعد كلمة بعد كلمة", "word after word after word"}) {
    const TextLayout lines(text, {.size = 40}, {260, 300});
    ASSERT_GT(lines.lines().size(), 1u);
    // The place behind a wrapped line and the start of the next can be the same offset. A tap at
    // either edge of the first line must give an offset whose cursor is still in that line.
    const Rect first = lines.cursor(0);
    for (const float x : {0.0f, 260.0f})
      EXPECT_EQ(lines.cursor(lines.offsetAt({x, first.y + 10})).y, first.y);
  }
}

TEST(TextLayout, TheCursorStandsWhereWritingGoesOn) {
  const TextStyle style{50, false, TextStyle::Horizontal::Right};
  const Vec2 box{900, 100};
  const TextLayout arabic("سلام", style, box), latin("salam", style, box);
  EXPECT_NEAR(arabic.cursor(0).x, 900, 0.1);
  // Four Arabic letters of two bytes each, so 8 is the end of the text, at its left edge.
  EXPECT_NEAR(arabic.cursor(8).x, 900 - arabic.width(), 0.1);
  EXPECT_NEAR(latin.cursor(0).x, 900 - latin.width(), 0.1);
  EXPECT_NEAR(latin.cursor(5).x, 900, 0.1);
  EXPECT_NEAR(TextLayout("", style, box).cursor(0).x, 900, 0.1);

  for (const std::string text : {"سلام", "salam", "abcba", "عندي 25 سؤالا", "اسمي Omar وأنت؟", "a", "ب"}) {
    const TextLayout layout(text, style, box);
    for (uint32_t offset = 0; offset <= text.size(); ++offset) {
      // Bytes of the form 10xxxxxx continue a character in UTF-8.
      if (offset < text.size() && (text[offset] & 0xC0) == 0x80) continue;  // inside a character
      const Rect cursor = layout.cursor(offset);
      // Places are compared, not offsets, because two offsets can share one place where the
      // direction changes.
      EXPECT_EQ(layout.cursor(layout.offsetAt({cursor.x, 50})).x, cursor.x) << text << " " << offset;
    }
  }
  Localization::currentLanguage = Language::Eng;
  const std::string mixed = "ab سلام cd";
  const TextLayout english(mixed, style, box);
  // The Arabic word covers bytes 3 to 10 and 'cd' starts at 12. In an English line the word still
  // runs leftwards, so offset 3 is at its right end.
  const float left = english.cursor(0).x, word = english.cursor(3).x;
  EXPECT_GT(word, left);
  EXPECT_LT(english.cursor(5).x, word);  // further to the left inside the Arabic word
  EXPECT_GT(english.cursor(12).x, word);
  Localization::currentLanguage = Language::Ar;

  // Before the mark, and what is drawn to the left of the cursor there.
  const struct {
    Language language;
    std::string typed, behind, toTheLeft;
  } places[] = {
      {Language::Ar, "سلام!!!", "", ""},         {Language::Ar, "سلام!", "!!", "!!"},
      {Language::Ar, "سلام  ", "", ""},          {Language::Ar, "2+2=", "؟", "2+2="},
      {Language::Ar, "2+", "2=؟", "2+"},         {Language::Ar, "3،", "5", "3،"},
      {Language::Ar, "ب 3 ", "- 2", "2 -"},      {Language::Ar, "ب a", " ب", "ب "},
      {Language::Eng, "Hi ب_1", "2 ok", "Hi 1"}, {Language::Eng, "Hi ب_12", " ok", "Hi ب_12"},
  };
  for (const auto& place : places) {
    Localization::currentLanguage = place.language;
    const TextLayout layout(place.typed + place.behind, style, box);
    // The text ends at 900, so it begins at 900 less its width. Adding the width of what is drawn
    // left of the cursor gives the cursor's place.
    const float x = 900 - layout.width() + TextLayout::preferredSize(place.toTheLeft, style).x;
    EXPECT_NEAR(layout.cursor(static_cast<uint32_t>(place.typed.size())).x, x, 0.1) << place.typed;
  }
  Localization::currentLanguage = Language::Ar;

  const TextLayout lines("ab\ncd", style, box);
  // Places grow downwards: offset 2 ends the first line, and offset 3 begins the second.
  EXPECT_GT(lines.cursor(3).y, lines.cursor(2).y);
  // The point is below both lines, so the last one takes it, at its right end.
  EXPECT_EQ(lines.offsetAt({900, 200}), 5u);
}

}  // namespace velmora
