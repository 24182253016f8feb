/*
 * Feeds random damaged text and very long text to the shapers, the CSV table and some helpers, to
 * show that neither stops them or holds them up. The DamagedText fixture mixes ready pieces with
 * raw bytes, and its test checks that the glyphs cover the text exactly. LongText measures
 * processor time instead. Both change the shared language and set it to Arabic when done.
 */
#include <gtest/gtest.h>

#include <ctime>

#include "core/csv_table.h"
#include "core/localization.h"
#include "core/text/display_text.h"
#include "core/text/persian_shaper.h"
#include "core/text/utf8.h"
#include "core/utils.h"
#include "random_numbers.h"

using namespace velmora;

namespace {

// Pieces of the formats, whole and cut characters, and any bytes, in random order. The same ones in every
// run.
class DamagedText : public testing::Test {
 protected:
  std::string next() {
    static const std::vector<std::string> pieces = {"\"",
                                                    ",",
                                                    "\",\"",
                                                    "\n",
                                                    "\r\n",
                                                    " ",
                                                    "\"key\",\"en\",\"fa\",\"ar\"\n",
                                                    "Hour",
                                                    "لا",
                                                    "ل",
                                                    "أ",
                                                    "بيت",
                                                    "ّ",
                                                    "َ",
                                                    "ء",
                                                    "(",
                                                    ")",
                                                    "[",
                                                    "«",
                                                    "؟",
                                                    "،",
                                                    "12",
                                                    "abc",
                                                    "\u200C",
                                                    "\\u200c",
                                                    "\\u200",
                                                    "\u200F",
                                                    "\u200E",
                                                    "\u200B",
                                                    "\uFEFF",
                                                    "\uFEFC",
                                                    "\uFE91",
                                                    "\uFFFF",
                                                    std::string(1, '\0'),
                                                    "😀",
                                                    "\xF0\x9F",
                                                    "\xD9",
                                                    "\x80",
                                                    "-",
                                                    "********************"};
    std::string text;
    // The bounds of number are inclusive: 0 to 30 parts, so empty texts occur, and one part in
    // five is a raw byte.
    for (int count = number(30); count > 0; --count) {
      if (number(4) == 0) {
        text += static_cast<char>(number(255));
      } else {
        text += pieces[number(static_cast<int>(pieces.size()) - 1)];
      }
    }
    return text;
  }
  int number(int largest) { return std::uniform_int_distribution(0, largest)(random_); }

 private:
  std::mt19937 random_ = randomNumbers();
};

bool isUtf8(const std::string& text) {
  for (size_t at = 0; at < text.size();) {
    const size_t start = at;
    // U+FFFD is the answer for bytes that cannot be decoded, but it may also stand in the text
    // itself. Comparing the bytes just read tells the two apart.
    if (Utf8::next(text, at) == 0xFFFD && text.substr(start, at - start) != "\uFFFD") return false;
  }
  return true;
}

}  // namespace

TEST_F(DamagedText, NeverStopsTheShapersOrTheTable) {
  for (int round = 0; round < 20000; ++round) {
    // Three languages against two number modes: every six rounds cover all the pairs.
    Localization::currentLanguage = static_cast<Language>(round % 3);
    const std::string text = next();
    std::vector<uint32_t> lineStarts = {0};
    size_t at = 0;
    const std::vector<DisplayText::Glyph> glyphs = DisplayText::glyphs(text, round % 2);
    ASSERT_EQ(DisplayText::levels(text, glyphs, round % 2).size(), glyphs.size());
    for (const auto& glyph : glyphs) {
      // Each glyph must start where the character before it ended. Utf8::next moves the position
      // on, and the check after the loop shows that no bytes are left over.
      ASSERT_EQ(glyph.offset, at);
      // About one glyph in ten starts a line. Offset 0 is already in the list, so it is not added
      // twice.
      if (at > 0 && number(9) == 0) lineStarts.push_back(glyph.offset);
      Utf8::next(text, at);
    }
    ASSERT_EQ(at, text.size());
    const std::string shown = DisplayText::shown(text, lineStarts, round % 2);
    // Valid text must stay valid; damaged text may come out damaged.
    ASSERT_TRUE(!isUtf8(text) || isUtf8(shown)) << text;
    // The results of these calls are not compared; the calls only have to return.
    PersianShaper::ShapeText(text);
    DisplayText::SeparateThousands(text);
    Utils::Truncate(text, 8);
    Utils::IsValidPhoneNumber(text);
    try {
      // A missing column is normal for such text. Any other exception fails the test.
      CsvTable(text).GetColumn("ar");
    } catch (const std::out_of_range&) {  // no such column
    }
  }
  Localization::currentLanguage = Language::Ar;
}

// A message may hold thousands of characters, and all who read it lay it out.
TEST(LongText, TakesNoLongerForWhatItHolds) {
  for (const char* piece :
       {"(",  "(]", "()",   "1 ", "0-", "1a",           "+",     "√", " ", "?", "_", "س+1+1+", "\"",
        "«»", "@a", "1 س ", "َ",   "😀",  "\xED\xA0\x80", "\u202E"}) {
    // Letters, a closed bracket pair and a sum stand at both ends, so a search for a partner or
    // neighbour may have to cross the whole run.
    std::string text = "س (a) 1+1 ";
    while (text.size() < 200'000) text += piece;
    text += " 1+1 (a) س";
    for (Language language : {Language::Ar, Language::Eng}) {
      Localization::currentLanguage = language;
      // The time limit catches work that grows with the square of the length: 200,000 characters
      // would then take some 40 billion steps. Processor time is measured, so waiting for other
      // programs does not count.
      const std::clock_t begin = std::clock();
      DisplayText::shown(text, {0}, false);
      EXPECT_LT(std::clock() - begin, 1 * CLOCKS_PER_SEC) << piece;
    }
  }
  Localization::currentLanguage = Language::Ar;
}
