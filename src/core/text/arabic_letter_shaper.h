#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace velmora {

// A vowel sign lifted out of a line. A shadda and the vowel on the same letter are one combined mark.
struct TashkeelMark {
  char16_t tashkeel;
  int position;  // of the (first) sign in the line, signs included
};

// A shaped character and how deep it lies in texts of the other direction: odd ones are read from the right.
struct DirectedLetter {
  char16_t letter;
  uint8_t level;
};

// Turns one paragraph of text, as it is read, into what a renderer draws that neither joins letters nor
// reorders them: one glyph for each UTF-16 unit, from left to right. Characters outside the Basic
// Multilingual Plane are left out.
namespace ArabicLetterShaper {

// Parts the lines of a paragraph, also in what is drawn.
constexpr char16_t kLineBreak = u'\v';

// A paragraph with an Arabic letter is read from the right, unless the caller knows that it is read from the
// left.
std::u16string ShapeLine(std::u16string_view line, bool showTashkeel, bool useHinduNumbers, bool fromTheLeft);

// The steps of ShapeLine.
std::u16string RemoveTashkeel(std::u16string_view line, std::vector<TashkeelMark>& marks);
// Gives every letter the form that its neighbours ask for. The alef of a lam-alef ligature becomes kAbsorbed.
void JoinLetters(std::u16string& letters);
std::u16string ReturnTashkeel(std::u16string_view letters, const std::vector<TashkeelMark>& marks);
std::vector<DirectedLetter> MarkDirections(std::u16string_view shaped, bool fromTheLeft);
std::u16string InDrawingOrder(const std::vector<DirectedLetter>& line);

constexpr char16_t kAbsorbed = 0xFFFF;
// Of a letter in any of its presentation forms; anything else comes back unchanged.
char16_t ToIsolatedForm(char16_t unit);

}  // namespace ArabicLetterShaper
}  // namespace velmora
