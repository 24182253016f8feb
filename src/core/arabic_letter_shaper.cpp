/*
 * Turns a line of text from reading order into the order in which it is drawn from left to right,
 * with Arabic letters in their joined forms. ShapeLine runs the steps: vowel marks are taken out
 * so that joining sees neighbouring letters, then put back by their positions, and only then are
 * directions found and runs reversed. Those positions refer to the original line, so no step
 * between RemoveTashkeel and ReturnTashkeel may change the number of letters. The properties of
 * characters come from the table behind arabicCharacters().
 */
#include "core/arabic_letter_shaper.h"

#include <algorithm>

#include "core/arabic_characters.h"

namespace velmora::ArabicLetterShaper {
namespace {

using Char = ArabicCharacter;

// The isolated form, since it is compared with `isolated` from the table.
constexpr char16_t kLam = 0xFEDD;
constexpr char16_t kShadda = 0x0651;
constexpr char16_t kArabicComma = 0x060C;
constexpr char16_t kArabicQuestionMark = 0x061F;
constexpr char16_t kZeroWidthSpace = 0x200B;
constexpr char16_t kRightToLeftMark = 0x200F;

// The isolated ligature of lam with this alef; 0 for anything else. The final one follows it.
char16_t ligatureWith(char16_t isolatedAlef) {
  // Alef with madda, with hamza above, with hamza below, and plain.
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
  // The order of the two doesn't matter: shadda with fatha (0x064E) gives 0xFC60 either way. Two
  // shaddas give 0, since the second is no vowel.
  char16_t vowel = one == kShadda ? other : other == kShadda ? one : 0;
  return vowel >= 0x064E && vowel <= 0x0650 ? vowel - 0x064E + 0xFC60 : 0;
}

bool isCombined(char16_t mark) { return mark >= 0xFC60 && mark <= 0xFC62; }

// Written above or below the letter before it.
bool isMark(char16_t letter) { return (letter >= 0x064B && letter <= 0x065F) || isCombined(letter); }

bool isArabicPunctuation(char16_t letter) { return letter == kArabicComma || letter == kArabicQuestionMark; }

// Partners stand side by side in `brackets`, so flipping the lowest bit of the index leads from 4
// to 5 and back. The character must be one of them.
char16_t mirrored(char16_t bracket) {
  return ArabicCharacter::brackets[ArabicCharacter::brackets.find(bracket) ^ 1];
}

// Letters know their direction. What stands between them takes it from its surroundings.
struct Surroundings {
  explicit Surroundings(std::u16string_view line) : line_(line) {}

  bool rightToLeft = false;
  // The last character that is no mark, 0 at the start of the line; MarkDirections keeps it up to
  // date.
  char16_t previous = 0;

  // Moves on to the character there, which is no letter.
  void update(size_t at) {
    const Char c = characters_[line_[at]], before = characters_[previous];
    const bool last = at + 1 == line_.size();
    const Char next = last ? Char{} : characters_[line_[at + 1]];
    // A space next to an Arabic letter or after Arabic punctuation runs right to left. After
    // another space or punctuation that doesn't open anything it keeps the direction so far;
    // otherwise it runs left to right.
    if (line_[at] == ' ' && at > 0 && !last) {
      const bool goesOn = before.is(Char::Space | Char::Punctuation) && !before.is(Char::Opening);
      rightToLeft = next.is(Char::Script) || before.is(Char::Script) || isArabicPunctuation(previous) ||
                    (goesOn && rightToLeft);
    } else if (c.is(Char::Punctuation) && !c.is(Char::Opening) && at > 0) {
      if (before.is(Char::Script)) {
        rightToLeft = true;
      } else if (c.is(Char::Closing)) {
        // A closing bracket goes the way of the Arabic text it closes, even if a Latin word came
        // last inside.
        rightToLeft = rightToLeft || open_;
        open_ = false;
      } else {
        // Punctuation after a number turns left to right, which keeps the point inside 3.5.
        rightToLeft = rightToLeft && !before.is(Char::Number);
      }
    } else if (c.is(Char::Punctuation) && !last) {
      if (next.is(Char::Script)) {
        rightToLeft = open_ = true;
      } else if (next.is(Char::Space) || c.is(Char::Opening)) {
        lookInside(at + 1);
      } else {
        rightToLeft = false;
      }
    }
  }

 private:
  // The direction of what an opening bracket or quote holds: that of its first letter.
  void lookInside(size_t at) {
    // Digits and spaces are passed over until a letter decides; when none is found before the last
    // character, the direction is left to right.
    for (; at + 1 < line_.size(); ++at) {
      const Char c = characters_[line_[at]];
      rightToLeft = c.is(Char::Script);
      if (rightToLeft) open_ = true;
      if (c.is(Char::Script | Char::Cased)) return;
    }
  }

  const std::array<Char, 0x10000>& characters_ = arabicCharacters();
  std::u16string_view line_;
  bool open_ = false;  // around Arabic text
};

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
  // The offset within a run, modulo the forms per letter, is the distance from the isolated form:
  // 0xFE9A lies 5 behind 0xFE95, 5 % 4 is 1, so the result is 0xFE99. What is in no run comes back
  // unchanged.
  for (const Run& run : runs) {
    if (unit >= run.first && unit <= run.last) return unit - (unit - run.first) % run.forms;
  }
  return unit;
}

// `marks` should come in empty, since new ones are appended and their positions count in this
// line.
std::u16string RemoveTashkeel(std::u16string_view line, std::vector<TashkeelMark>& marks) {
  const auto& characters = arabicCharacters();
  std::u16string letters(line.size(), 0);
  char16_t* end = letters.data();
  for (size_t i = 0; i < line.size(); ++i) {
    if (!characters[line[i]].is(Char::Tashkeel)) {
      *end++ = line[i];
      continue;
    }
    // Two neighbouring marks may become one that keeps the first position: shadda at 3 and fatha
    // at 4 are stored as 0xFC60 at 3. A third can't join them, as its position is 5.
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
    const Char next = i + 1 < letters.size() ? characters[letters[i + 1]] : Char{};
    if (letter.isolated == kLam && ligatureWith(next.isolated)) {
      // The final ligature has the next code: 0xFEFB becomes 0xFEFC after a letter that reaches
      // over.
      letters[i] = ligatureWith(next.isolated) + joined;
      // Holds the place of the alef, so that later marks still find their letters; MarkDirections
      // drops it.
      letters[++i] = kAbsorbed;
      joined = false;
      continue;
    }
    // Both neighbours must be able to join. A beh, isolated 0xFE8F, becomes 0xFE92 when it is
    // joined on both sides.
    bool reaches = letter.is(Char::JoinsNext) && next.is(Char::JoinsBack);
    // A letter that stands alone keeps the code it was written with. Forms follow each other: isolated,
    // final, initial, medial.
    if (letter.is(Char::HasForms) && (joined || reaches)) letters[i] = letter.isolated + joined + 2 * reaches;
    joined = letter.is(Char::JoinsNext);
  }
}

// Expects as many letters as RemoveTashkeel returned, and the marks in ascending order.
std::u16string ReturnTashkeel(std::u16string_view letters, const std::vector<TashkeelMark>& marks) {
  std::u16string line;
  line.reserve(letters.size() + marks.size());
  auto mark = marks.begin();
  int position = 0;  // in the line that the marks were taken from
  auto putMarks = [&] {
    for (; mark != marks.end() && mark->position == position; ++mark) {
      line += mark->tashkeel;
      // A combined mark stood for two characters. For letter, shadda, fatha, letter the count goes
      // 1, 3, 4.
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

std::vector<DirectedLetter> MarkDirections(std::u16string_view shaped) {
  const auto& characters = arabicCharacters();
  std::vector<DirectedLetter> line;
  line.reserve(shaped.size());
  Surroundings surroundings(shaped);
  bool forced = false;  // by a right-to-left mark before
  for (size_t i = 0; i < shaped.size(); ++i) {
    const char16_t letter = shaped[i];
    if (letter == kAbsorbed) continue;
    const Char c = characters[letter];
    if (letter == kRightToLeftMark) forced = true;
    if (c.is(Char::Script | Char::Cased)) {
      // A letter also sets the direction for the spaces and punctuation after it.
      surroundings.rightToLeft = c.is(Char::Script);
      line.push_back({letter, surroundings.rightToLeft});
    } else if (!c.is(Char::NotDrawn)) {
      surroundings.update(i);
      line.push_back({letter, forced || surroundings.rightToLeft || isArabicPunctuation(letter)});
      forced = false;
    }
    // Marks are passed over, so a full stop after a vowelled letter still sees the letter.
    if (!isMark(letter)) surroundings.previous = letter;
  }
  return line;
}

std::u16string InDrawingOrder(const std::vector<DirectedLetter>& line) {
  const auto& characters = arabicCharacters();
  const bool mixed = std::any_of(line.begin(), line.end(), [](const auto& l) { return l.rightToLeft; });
  std::u16string drawn(line.size(), 0);
  char16_t* end = drawn.data();
  if (!mixed) {
    for (const DirectedLetter& l : line) *end++ = l.letter;
    return drawn;
  }
  // The line is read from its end: right-to-left characters are written as they come, while the
  // others gather in a run that is turned round when it ends. Arabic letters A and B, a space and
  // 12 are drawn as 12, space, B, A.
  char16_t* run = end;  // the left-to-right run that ends there; it is collected backwards
  for (size_t i = line.size(); i-- > 0;) {
    const auto [letter, rightToLeft] = line[i];
    const Char c = characters[letter];
    // What ends a Latin word or a number, such as a full stop, belongs to the sentence around it.
    const bool atEdge = run == end || (i == 0 && !(letter == '-' && characters[end[-1]].is(Char::Number)));
    // A full stop after a word meets an empty run and is left outside; the point in 3.5 has the 5
    // in the run already and stays with it.
    const bool outside = c.is(Char::RightToLeft) || (c.is(Char::SentenceMark) && atEdge);
    if (!outside && (!rightToLeft || c.is(Char::Number))) {
      *end++ = letter;
      continue;
    }
    std::reverse(run, end);
    *end++ = letter;
    if (letter == kZeroWidthSpace) end[-1] = ' ';
    // A bracket in right-to-left text must open to the other side.
    if (rightToLeft && c.is(Char::Mirrored)) end[-1] = mirrored(letter);
    run = end;
  }
  // The run at the start of the line has nothing before it that would have ended it.
  std::reverse(run, end);
  return drawn;
}

std::u16string ShapeLine(std::u16string_view line, bool showTashkeel, bool useHinduNumbers) {
  std::vector<TashkeelMark> marks;
  std::u16string letters = RemoveTashkeel(line, marks);
  JoinLetters(letters);
  // One code for one code, so positions still hold: '5' becomes 0x0665.
  if (useHinduNumbers) {
    for (char16_t& letter : letters) {
      if (letter >= '0' && letter <= '9') letter += 0x0660 - '0';
    }
  }
  // Without this the marks stay out, but the letters are joined the same.
  if (showTashkeel) letters = ReturnTashkeel(letters, marks);
  return InDrawingOrder(MarkDirections(letters));
}

}  // namespace velmora::ArabicLetterShaper
