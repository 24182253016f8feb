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

// A shaped character and the direction in which it is read.
struct DirectedLetter {
  char16_t letter;
  bool rightToLeft;
};

// Turns one line of text, as it is read, into what a renderer draws that neither joins letters nor reorders
// them: one glyph for each UTF-16 unit, from left to right. Characters outside the Basic Multilingual Plane
// are left out.
namespace ArabicLetterShaper {

std::u16string ShapeLine(std::u16string_view line, bool showTashkeel, bool useHinduNumbers);

// The steps of ShapeLine.
std::u16string RemoveTashkeel(std::u16string_view line, std::vector<TashkeelMark>& marks);
// Gives every letter the form that its neighbours ask for. The alef of a lam-alef ligature becomes kAbsorbed.
void JoinLetters(std::u16string& letters);
std::u16string ReturnTashkeel(std::u16string_view letters, const std::vector<TashkeelMark>& marks);
std::vector<DirectedLetter> MarkDirections(std::u16string_view shaped);
std::u16string InDrawingOrder(const std::vector<DirectedLetter>& line);

constexpr char16_t kAbsorbed = 0xFFFF;
// Of a letter in any of its presentation forms; anything else comes back unchanged.
char16_t ToIsolatedForm(char16_t unit);

}  // namespace ArabicLetterShaper
}  // namespace velmora
