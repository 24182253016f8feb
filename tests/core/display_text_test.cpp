/*
 * Compares drawn text with the expected glyphs, mostly through tables of input and output. The
 * ArabicText tests call ArabicTextFixer directly, for the joining of letters and the order within
 * a line. The DisplayText tests go through the current language, which also decides the digits and
 * the direction of doubtful lines, and check that measured and drawn glyphs agree. PersianShaper
 * has rules of its own and is tested apart.
 */
#include "core/text/display_text.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/localization.h"
#include "core/text/arabic_text_fixer.h"
#include "core/text/persian_shaper.h"
#include "core/text/utf8.h"

using namespace velmora;

namespace {

// Runs the test in one language and gives the edition's own back.
class In {
 public:
  // The destructor sets Arabic whatever the language was before, so leaving an inner guard does
  // not bring back the language of an outer one.
  explicit In(Language language) { Localization::currentLanguage = language; }
  ~In() { Localization::currentLanguage = Language::Ar; }
};

// The second argument of Fix, false here, drops the vowel signs; PutsVowelSignsBackWhereTheyStood
// passes true.
std::string fix(std::string_view text, bool hinduNumbers = false) {
  return ArabicTextFixer::Fix(text, false, hinduNumbers);
}

}  // namespace

// What is expected stands in drawing order: the leftmost glyph first.
TEST(ArabicText, JoinsLettersByTheirNeighbours) {
  // In "بيت" the letters take the initial form U+FE91, the medial U+FEF4 and the final U+FE96. The
  // first letter is drawn rightmost, so the expected string begins with the final form.
  struct {
    const char *text, *drawn;
  } cases[] = {
      {"", ""},
      {"\n\n", "\n\n"},
      {"ب", "ب"},                     // alone: as written
      {"بيت", "\uFE96\uFEF4\uFE91"},  // initial, medial, final
      {"دار", "\u0631\u0627\u062F"},  // none of these reaches the next one
      {"باب", "\u0628\uFE8E\uFE91"},  // alef ends the group
      {"لا", "\uFEFB"},               // lam with each alef is one glyph
      {"بلا", "\uFEFC\uFE91"},
      {"لأ لإ لآ", "\uFEF5 \uFEF9 \uFEF7"},
      {"بلأ", "\uFEF8\uFE91"},
      {"مرحباً", "\uFE8E\uFE92\uFEA3\uFEAE\uFEE3"},  // the vowel sign goes, the rest joins
      {"لّا", "\uFEFB"},
      {"رَحْمَٰن", "\uFEE6\uFEE4\uFEA3\u0631"},  // as do the small alef and the signs of the Koran
      {"موسیٰ ۖ", " \uFBFD\uFEB3\uFEEE\uFEE3"},
      {"على", "\uFBFD\uFEE0\uFECB"},  // a final alef maksura is a Farsi yeh
      {"شيء", "\u0621\uFEF2\uFEB7"},  // nothing joins a hamza
      {"گچپژ", "\uFB8B\uFB59\uFB7D\uFB94"},
      {"ليڤربول", "\u0644\uFEEE\uFE91\uFEAE\uFB6D\uFEF4\uFEDF"},
      {"دارةدار", "\u0631\u0627\u062F\u0629\u0631\u0627\u062F"},  // a forgotten blank
      {"لانۀ ما", "\uFE8E\uFEE3 \uFBA5\uFEE7\uFEFB"},
      {"\uFE91\uFEF4\uFE96", "\uFE96\uFEF4\uFE91"},  // presentation forms are joined anew
      {"\uFEB3\uFEFC", "\uFEFC\uFEB3"},
      {"\uFE8B\uFE8C", "\uFE8A\uFE8B"},
  };
  for (const auto& c : cases) EXPECT_EQ(fix(c.text), c.drawn) << c.text;
}

TEST(ArabicText, KeepsNumbersLatinWordsAndBracketsReadable) {
  // Numbers and Latin words keep their own order while the line around them runs from the right:
  // in "دور 2024" the number moves to the left end but still reads 2024. Brackets around Arabic
  // are mirrored, so the closing one, now leftmost, is drawn as an opening one. Fix leaves the
  // emoji out, whereas DisplayText::shown keeps it.
  struct {
    const char *text, *drawn;
  } cases[] = {
      {"دور 2024", "2024 \u0631\u0648\u062F"},
      {"دورۀ two", "two \u06C0\u0631\u0648\u062F"},
      {"دورهٔ two", "two \u0654\u0647\u0631\u0648\u062F"},  // the space stays behind a letter with a sign
      {"دور 12:30", "12:30 \u0631\u0648\u062F"},
      {"رد Star War رد", "\u062F\u0631 Star War \u062F\u0631"},
      {"(دور)", "(\u0631\u0648\u062F)"},
      {"دور (abc)", "(abc) \u0631\u0648\u062F"},
      {"دور [12] رد", "\u062F\u0631 [12] \u0631\u0648\u062F"},
      {"دور «12» رد", "\u062F\u0631 «12» \u0631\u0648\u062F"},
      {"دور 50% رد", "\u062F\u0631 %50 \u0631\u0648\u062F"},
      {"أولا 15", "15 \uFEFB\u0648\u0623"},  // the gap stays after a ligature, too
      {"دور 1947 (دار)", "(\u0631\u0627\u062F) 1947 \u0631\u0648\u062F"},
      {"دور 12 - دار", "\u0631\u0627\u062F - 12 \u0631\u0648\u062F"},
      {"دور 24/7.", ".24/7 \u0631\u0648\u062F"},
      {"رد Omar, Ali!", "!Omar, Ali \u062F\u0631"},
      {"رد \"Omar\" رد", "\u062F\u0631 \"Omar\" \u062F\u0631"},
      {"\"Omar\" رد", "\u062F\u0631 \"Omar\""},
      {" Omar (12). ", " Omar (12). "},
      {"!دور", "\u0631\u0648\u062F!"},
      {"-5 دور", "\u0631\u0648\u062F -5"},
      {"- دور", "\u0631\u0648\u062F -"},
      {"رد😀 رد", "\u062F\u0631 \u062F\u0631"},
  };
  for (const auto& c : cases) EXPECT_EQ(fix(c.text), c.drawn) << c.text;
}

// Both halves of a pair take one direction: from the right around Arabic, else that of what stands before.
TEST(ArabicText, KeepsBracketsAndQuotesAroundWhatTheyHold) {
  // In "دور Titanic (1997) رد" the bracket follows the bare Latin word to its right. Behind
  // «Titanic», whose quotes run from the right, it goes to the left instead. The single bracket in
  // "1) دور" has no partner and is mirrored with the Arabic line.
  struct {
    const char *text, *drawn;
  } cases[] = {
      {"دور «رد» (1976)؟", "؟(1976) «\u062F\u0631» \u0631\u0648\u062F"},
      {"دور «Titanic» (1997)؟", "؟(1997) «Titanic» \u0631\u0648\u062F"},
      {"دور Titanic (1997) رد", "\u062F\u0631 Titanic (1997) \u0631\u0648\u062F"},
      {"دور Omar \"Ali\" رد", "\u062F\u0631 Omar \"Ali\" \u0631\u0648\u062F"},
      {"دور 10 (10)", "(10) 10 \u0631\u0648\u062F"},
      {"«دور (رد) 12»", "«12 (\u062F\u0631) \u0631\u0648\u062F»"},
      {"1) دور", "\u0631\u0648\u062F (1"},
  };
  for (const auto& c : cases) EXPECT_EQ(fix(c.text), c.drawn) << c.text;
}

// The same sign can belong to a sum, a range, a date or a phone number, and each has its own
// direction. The rows pair similar inputs that must come out differently, so a change made for one
// kind shows its effect on the others.
TEST(ArabicText, KeepsSumsDatesAndPhoneNumbersWholeAndReadsRangesFromTheRight) {
  // A range swaps its ends, so 1939-1945 is drawn as 1945-1939, but 17-5-2024 and 021-12345678
  // stay whole, as does 2-1 between Latin words. 12 - 9 is a range too, while the further sign in
  // 10 - 2 + 5 makes it a sum, which keeps its order. A sum with an Arabic letter as a term runs
  // from the right. Blanks part the list 2 4 8 16, which is reversed, but not the groups of 1 250
  // 000 or 050 123 4567.
  struct {
    const char *text, *drawn;
  } cases[] = {
      {"دور 3 + 4 = 7؟", "؟3 + 4 = 7 \u0631\u0648\u062F"},
      {"دور 7 × 8 = ؟", "7 × 8 = ؟ \u0631\u0648\u062F"},
      {"(3 + 4) × 2 = 14 دور", "\u0631\u0648\u062F (3 + 4) × 2 = 14"},
      {"(دور 2x - 3 = 7)", "(2x - 3 = 7 \u0631\u0648\u062F)"},
      {"د + 3 = 7", "7 = 3 + \u062F"},
      {"دور 12 ÷ 4", "12 ÷ 4 \u0631\u0648\u062F"},
      {"دور (1939-1945)", "(1945-1939) \u0631\u0648\u062F"},
      {"دور 12 - 9، رد", "\u062F\u0631 ،9 - 12 \u0631\u0648\u062F"},
      {"دور 12:30-14:00", "14:00-12:30 \u0631\u0648\u062F"},
      {"Real 2-1 Omar دور", "\u0631\u0648\u062F Real 2-1 Omar"},
      {"دور 17-5-2024", "17-5-2024 \u0631\u0648\u062F"},
      {"دور 0912-345-6789", "0912-345-6789 \u0631\u0648\u062F"},
      {"دور 021-12345678", "021-12345678 \u0631\u0648\u062F"},
      {"دور +98 912 345", "+98 912 345 \u0631\u0648\u062F"},
      {"دور 3.5 رد 1,000", "1,000 \u062F\u0631 3.5 \u0631\u0648\u062F"},
      {"دور 1, 2, 3", "3 ,2 ,1 \u0631\u0648\u062F"},
      {"دور C++ رد", "\u062F\u0631 C++ \u0631\u0648\u062F"},
      {"دور 10 - 2 + 5؟", "؟10 - 2 + 5 \u0631\u0648\u062F"},
      {"دور 3 × 4 - 6 رد", "\u062F\u0631 3 × 4 - 6 \u0631\u0648\u062F"},
      {"دور √16 = ؟", "√16 = ؟ \u0631\u0648\u062F"},
      {"دور √16 رد", "\u062F\u0631 √16 \u0631\u0648\u062F"},
      {"دور 5 ≥ 3", "5 ≥ 3 \u0631\u0648\u062F"},
      {"دور: 2 4 8 16", "16 8 4 2 :\u0631\u0648\u062F"},
      {"دور 050 123 4567", "050 123 4567 \u0631\u0648\u062F"},
      {"دور 1 250 000 رد", "\u062F\u0631 1 250 000 \u0631\u0648\u062F"},
      {"دور 25°C رد $5", "$5 \u062F\u0631 25°C \u0631\u0648\u062F"},
      {"@omar_99 دور", "\u0631\u0648\u062F @omar_99"},
      {"رد _omar_ دور", "\u0631\u0648\u062F _omar_ \u062F\u0631"},
      {"رد omar_", "omar_ \u062F\u0631"},
      {"رد *Hello*", "*Hello* \u062F\u0631"},
      {"رد \"Omar\" and \"Ali\" دور", "\u0631\u0648\u062F \"Omar\" and \"Ali\" \u062F\u0631"},
  };
  for (const auto& c : cases) EXPECT_EQ(fix(c.text), c.drawn) << c.text;
}

TEST(ArabicText, WritesIndicDigits) {
  // Only the shapes of the digits change; their order stays.
  EXPECT_EQ(fix("دور 2024", true), "\u0662\u0660\u0662\u0664 \u0631\u0648\u062F");
}

TEST(ArabicText, PutsVowelSignsBackWhereTheyStood) {
  // In drawing order a sign stands before its letter. The two signs on the middle letter, shadda
  // and fatha, merge into the single glyph U+FC60.
  EXPECT_EQ(ArabicTextFixer::Fix("دَرَّ دٌ", true, false), "\u064C\u062F \uFC60\u0631\u064E\u062F");
}

TEST(DisplayText, DrawsEachLaidOutLineAlone) {
  const std::string text = "بيت دار\nرد";
  // Line starts are byte offsets. Arabic letters take two bytes each, so the lines begin at 0, 7
  // and 14.
  const auto second = static_cast<uint32_t>(text.find("دار"));
  const auto third = static_cast<uint32_t>(text.find("رد"));
  // The blank before the second line and the newline before the third both fall on a break, and
  // each comes out as one newline.
  EXPECT_EQ(DisplayText::shown(text, {0, second, third}, false),
            "\uFE96\uFEF4\uFE91\n\u0631\u0627\u062F\n\u062F\u0631");
  // Without any line start there is no line to draw, not even the first.
  EXPECT_EQ(DisplayText::shown(text, {}, false), "");
}

TEST(DisplayText, HidesTheNonJoinerAndKeepsItsLettersApart) {
  // The yeh before the non-joiner takes its final form, U+FBFD, and the sheen after it begins anew
  // with its initial form, U+FEB7.
  EXPECT_EQ(DisplayText::shown("می\u200Cشد", {0}, false), "\uFEAA\uFEB7\uFBFD\uFEE3");
  // Here the character is spelled out as a backslash, a u and four digits, and has the same
  // effect.
  EXPECT_EQ(DisplayText::shown("می\\u200cشد", {0}, false), "\uFEAA\uFEB7\uFBFD\uFEE3");
}

TEST(DisplayText, KeepsEmojiInTheirPlaces) {
  for (Language language : {Language::Ar, Language::Fa, Language::Eng}) {
    In edition(language);
    // The two emoji change places just as the words do, because this line runs from the right in
    // all three languages.
    EXPECT_EQ(DisplayText::shown("رد 😀🎉 دور", {0}, false), "\u0631\u0648\u062F 🎉😀 \u062F\u0631");
    EXPECT_EQ(DisplayText::shown("😀", {0}, false), "😀");
  }
}

TEST(DisplayText, WritesDigitsOfTheLanguage) {
  EXPECT_EQ(DisplayText::shown("Level 12", {0}, false), "Level ١٢");
  // The last argument keeps the digits as they were written.
  EXPECT_EQ(DisplayText::shown("Level 12", {0}, true), "Level 12");
  EXPECT_EQ(DisplayText::shown("دور 12", {0}, true), "12 \u0631\u0648\u062F");
  In persian(Language::Fa);
  EXPECT_EQ(DisplayText::shown("دور 12", {0}, false), "۱۲ \u0631\u0648\u062F");
  // Both guards live until the end of the test, and the later one sets the language in the
  // meantime.
  In english(Language::Eng);
  EXPECT_EQ(DisplayText::shown("Level 12", {0}, false), "Level 12");
}

TEST(DisplayText, ReadsNumbersAloneAsTheLanguageDoes) {
  // With no letters to go by, the language decides: Arabic and Farsi read 2-1 from the right and
  // draw the 1 leftmost, while English leaves it alone. Preserved numbers such as 912-345 keep
  // their order in Arabic and Farsi too.
  EXPECT_EQ(DisplayText::shown("2-1", {0}, false), "١-٢");
  EXPECT_EQ(DisplayText::shown("50٪", {0}, false), "٪٥٠");
  EXPECT_EQ(DisplayText::shown("+50", {0}, false), "+٥٠");
  EXPECT_EQ(DisplayText::shown("912-345", {0}, true), "912-345");
  In persian(Language::Fa);
  EXPECT_EQ(DisplayText::shown("2-1", {0}, false), "۱-۲");
  EXPECT_EQ(DisplayText::shown("912-345", {0}, true), "912-345");
  In english(Language::Eng);
  EXPECT_EQ(DisplayText::shown("2-1", {0}, false), "2-1");
  EXPECT_EQ(DisplayText::shown("50%", {0}, false), "50%");
}

TEST(DisplayText, KeepsAnEnglishSentenceAroundArabicWordsInOrder) {
  // The name "سلمى", joined and in drawing order, as the rows below share it.
  const std::string drawn = "\uFBFD\uFEE4\uFEE0\uFEB3";
  // The direction belongs to the sentence, not to its first word: "سلمى won 50 coins" begins with
  // an Arabic name and still runs from the left. Neighbouring Arabic words are reversed as one
  // group, so in "سلمى, دار" the second name is drawn first, with the comma between them. The mark
  // U+200E in the last row keeps its line running from the left and is not drawn itself.
  struct {
    std::string text, shown;
  } cases[] = {
      {"Block سلمى?", "Block " + drawn + "?"},
      {"سلمى won 50 coins", drawn + " won 50 coins"},
      {"Play with سلمى, دار or رد.", "Play with \u0631\u0627\u062F ," + drawn + " or \u062F\u0631."},
      {"Hello سلمى_12 again", "Hello 12_" + drawn + " again"},
      {"سلمى دار Omar", "Omar \u0631\u0627\u062F " + drawn},  // an Arabic sentence around an English word
      {"Ali\nسلمى", "Ali\n" + drawn},
      {"\u200Eسلمى removed رد", drawn + " removed \u062F\u0631"},  // the game's own words around two names
  };
  In english(Language::Eng);
  for (const auto& c : cases) EXPECT_EQ(DisplayText::shown(c.text, {0}, false), c.shown) << c.text;
}

// A line is broken by the widths of these glyphs, so they must be the ones that are drawn.
TEST(DisplayText, MeasuresTheGlyphsThatAreDrawn) {
  for (Language language : {Language::Ar, Language::Fa, Language::Eng}) {
    In edition(language);
    for (std::string text : {"مرحباً بلا لآ 2024 (abc) شيء", "You won 50 over لمى today",
                             "می\u200Cشد 😀 می\\u200cشد", "Level 12 😀", "دور\nرد"}) {
      for (bool preserveNumbers : {false, true}) {
        std::u32string measured, drawn;
        size_t at = 0;
        for (const auto& glyph : DisplayText::glyphs(text, preserveNumbers)) {
          // Each character has an entry, drawn or not, so the offsets must run through the text
          // without a gap.
          EXPECT_EQ(glyph.offset, at);
          Utf8::next(text, at);
          // A code of 0 stands for a character that draws nothing, so it has no counterpart in the
          // drawn text.
          if (glyph.code) measured += glyph.code;
        }
        EXPECT_EQ(at, text.size());
        // A single line start keeps the whole text in one piece, so no break is added that the
        // glyphs do not have.
        const std::string shown = DisplayText::shown(text, {0}, preserveNumbers);
        for (size_t i = 0; i < shown.size();) drawn += Utf8::next(shown, i);
        // Glyphs come in the order of the text and the drawn string in that of the screen, so both
        // are sorted and only their contents are compared.
        std::sort(measured.begin(), measured.end());
        std::sort(drawn.begin(), drawn.end());
        EXPECT_EQ(measured, drawn) << text;
      }
    }
  }
}

TEST(DisplayText, SeparatesTheThousandsOfTheFirstNumber) {
  // The first number decides: in "3 من 1000" it is 3, so the 1000 stays as it is. The number is
  // written anew from its value, which turns 007 into 7. A negative number and one of 23 digits
  // are left alone.
  struct {
    const char *text, *separated;
  } cases[] = {
      {"12500 عملة", "12,500 عملة"},
      {"3 من 1000", "3 من 1000"},
      {"1000 of 10000", "1,000 of 1,0000"},
      {"007", "7"},
      {"-12500", "-12500"},
      {"لا شيء", "لا شيء"},
      {"1234567", "1,234,567"},
      {"12345678901234567890123", "12345678901234567890123"},
  };
  for (const auto& c : cases) EXPECT_EQ(DisplayText::SeparateThousands(c.text), c.separated);
}

TEST(PersianShaper, JoinsAndReversesLineByLine) {
  // CRLF, a single CR and a single LF each end a line and come out as one LF, while a break at the
  // very end is dropped. A final alef maksura keeps its own glyph here, U+FEF0, where
  // ArabicTextFixer draws U+FBFD.
  struct {
    const char *text, *drawn;
  } cases[] = {
      {"", ""},
      {"سلام 12 ok", " ١٢ okم\uFE8E\uFEE0\uFEB3"},
      {"بَيت", "\uFE96\uFEF3\u064E\u0628"},  // a vowel sign parts its neighbours
      {"پ\r\nي\rد\n", "پ\n\uFEF1\nد"},
      {"على", "\uFEF0\uFEE0\uFECB"},
  };
  for (const auto& c : cases) EXPECT_EQ(PersianShaper::ShapeText(c.text), c.drawn) << c.text;
}
