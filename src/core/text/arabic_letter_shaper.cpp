/*
 * Turns a line in reading order into glyphs in drawing order. ShapeLine lifts the vowel signs out
 * first, so that the letters around them become neighbours, then joins letters, converts digits,
 * puts the signs back if wanted and resolves directions last. JoinLetters must keep the length of
 * the string, because ReturnTashkeel finds the places of the signs by counting units.
 */
#include "core/text/arabic_letter_shaper.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "core/text/arabic_characters.h"

namespace velmora::ArabicLetterShaper {
namespace {

using Char = ArabicCharacter;

constexpr char16_t kLam = 0xFEDD;
constexpr char16_t kShadda = 0x0651;
constexpr char16_t kZeroWidthSpace = 0x200B;

// The isolated ligature of lam with this alef; 0 for anything else. The final one follows it.
char16_t ligatureWith(char16_t isolatedAlef) {
  switch (isolatedAlef) {
    case 0xFE81:
      return 0xFEF5;
    case 0xFE83:
      return 0xFEF7;
    case 0xFE87:
      return 0xFEF9;
    case 0xFE8D:
      return 0xFEFB;
  }
  return 0;
}

// Shadda with fatha, damma or kasra as one mark; 0 for any other two.
char16_t combined(char16_t one, char16_t other) {
  // Two shaddas leave a shadda here and no shadda leaves 0, both outside the vowel range. Shadda
  // with U+064F, in either order, gives 0xFC60 + 1 = 0xFC61.
  char16_t vowel = one == kShadda ? other : other == kShadda ? one : 0;
  return vowel >= 0x064E && vowel <= 0x0650 ? vowel - 0x064E + 0xFC60 : 0;
}

bool isCombined(char16_t mark) { return mark >= 0xFC60 && mark <= 0xFC62; }

}  // namespace

char16_t ToIsolatedForm(char16_t unit) {
  struct Run {
    char16_t first, last;
    int forms;  // of each letter
  };
  static constexpr Run runs[] = {{0xFE81, 0xFE88, 2}, {0xFE89, 0xFE8C, 4}, {0xFE8D, 0xFE8E, 2},
                                 {0xFE8F, 0xFE92, 4}, {0xFE93, 0xFE94, 2}, {0xFE95, 0xFEA8, 4},
                                 {0xFEA9, 0xFEB0, 2}, {0xFEB1, 0xFEEC, 4}, {0xFEED, 0xFEF0, 2},
                                 {0xFEF1, 0xFEF4, 4}, {0xFEF5, 0xFEFC, 2}};
  for (const Run& run : runs) {
    // The remainder is the distance from the isolated form: 0xFE92 lies 3 behind 0xFE8F, 3 % 4 =
    // 3, so 0xFE8F is returned.
    if (unit >= run.first && unit <= run.last) return unit - (unit - run.first) % run.forms;
  }
  return unit;
}

std::u16string RemoveTashkeel(std::u16string_view line, std::vector<TashkeelMark>& marks) {
  const auto& characters = arabicCharacters();
  std::u16string letters(line.size(), 0);
  char16_t* end = letters.data();
  for (size_t i = 0; i < line.size(); ++i) {
    if (!characters[line[i]].is(Char::Tashkeel)) {
      *end++ = line[i];
      continue;
    }
    // Only adjacent signs combine. The mark keeps the first position, so a third sign no longer
    // follows it: shadda at 3 and fatha at 4 become {0xFC60, 3}.
    bool follows = !marks.empty() && marks.back().position == static_cast<int>(i) - 1;
    char16_t both = follows ? combined(marks.back().tashkeel, line[i]) : 0;
    if (both) {
      marks.back().tashkeel = both;
    } else {
      marks.push_back({line[i], static_cast<int>(i)});
    }
  }
  letters.resize(end - letters.data());
  return letters;
}

void JoinLetters(std::u16string& letters) {
  const auto& characters = arabicCharacters();
  bool joined = false;  // the letter before reaches over to this one
  for (size_t i = 0; i < letters.size(); ++i) {
    const Char letter = characters[letters[i]];
    // The next letter is still as it was written, since a unit is changed no earlier than its own
    // turn.
    const Char next = i + 1 < letters.size() ? characters[letters[i + 1]] : Char{};
    if (letter.isolated == kLam && ligatureWith(next.isolated)) {
      // After a letter that joins on, the final ligature is one code higher: 0xFEFB becomes
      // 0xFEFC. The alef's place is filled rather than erased, so that the positions of the marks
      // still fit.
      letters[i] = ligatureWith(next.isolated) + joined;
      letters[++i] = kAbsorbed;
      joined = false;
      continue;
    }
    bool reaches = letter.is(Char::JoinsNext) && next.is(Char::JoinsBack);
    // A letter that stands alone keeps the code it was written with. Forms follow each other: isolated,
    // final, initial, medial.
    if (letter.is(Char::HasForms) && (joined || reaches)) letters[i] = letter.isolated + joined + 2 * reaches;
    joined = letter.is(Char::JoinsNext);
  }
}

std::u16string ReturnTashkeel(std::u16string_view letters, const std::vector<TashkeelMark>& marks) {
  std::u16string line;
  line.reserve(letters.size() + marks.size());
  auto mark = marks.begin();
  int position = 0;  // in the line that the marks were taken from
  auto putMarks = [&] {
    // Needs the marks in ascending order. A combined mark covers two signs of the original line:
    // with letters at 0 and 3 and a shadda and a fatha between them, it moves the position from 1
    // to 3.
    for (; mark != marks.end() && mark->position == position; ++mark) {
      line += mark->tashkeel;
      position += isCombined(mark->tashkeel) ? 2 : 1;
    }
  };
  putMarks();
  for (char16_t letter : letters) {
    line += letter;
    ++position;
    putMarks();
  }
  return line;
}

std::u16string InDrawingOrder(const std::vector<DirectedLetter>& line) {
  const auto& characters = arabicCharacters();
  std::u16string drawn;
  drawn.reserve(line.size());
  for (size_t begin = 0, end; begin < line.size(); begin = end) {
    for (end = begin; end < line.size() && line[end].level == 0;) drawn += line[end++].letter;
    begin = end;
    while (end < line.size() && line[end].level > 0) ++end;
    // Walks the stretch backwards, but runs above level 1 keep their order: a b X Y 1 2 with
    // levels 0 0 1 1 2 2 is drawn as a b 1 2 Y X.
    for (size_t last = end; last > begin;) {
      const char16_t letter = line[--last].letter;
      if (line[last].level == 1) {
        // Read from the right, an opening bracket must look like a closing one.
        drawn += letter == kZeroWidthSpace               ? u' '
                 : characters[letter].is(Char::Mirrored) ? static_cast<char16_t>(u_charMirror(letter))
                                                         : letter;
        continue;
      }
      size_t first = last;
      while (first > begin && line[first - 1].level > 1) --first;
      for (size_t i = first; i <= last; ++i) drawn += line[i].letter;
      last = first;
    }
  }
  return drawn;
}

std::u16string ShapeLine(std::u16string_view line, bool showTashkeel, bool useHinduNumbers,
                         bool fromTheLeft) {
  std::vector<TashkeelMark> marks;
  std::u16string letters = RemoveTashkeel(line, marks);
  JoinLetters(letters);
  // Comes before MarkDirections, which therefore sees the converted digits.
  if (useHinduNumbers) {
    for (char16_t& letter : letters) {
      if (letter >= '0' && letter <= '9') letter += 0x0660 - '0';
    }
  }
  if (showTashkeel) letters = ReturnTashkeel(letters, marks);
  return InDrawingOrder(MarkDirections(letters, fromTheLeft));
}

}  // namespace velmora::ArabicLetterShaper
