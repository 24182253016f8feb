#pragma once
#include <array>
#include <cstdint>
#include <string_view>

namespace velmora {

// What the shaper must know of one UTF-16 unit.
struct ArabicCharacter {
  enum Trait : uint16_t {
    Script = 1 << 0,       // a letter or sign of the Arabic script
    HasForms = 1 << 1,     // drawn in an isolated, final, initial or medial form
    JoinsNext = 1 << 2,    // reaches over to the letter after it
    JoinsBack = 1 << 3,    // lets the letter before it reach over
    Tashkeel = 1 << 4,     // a vowel sign or the like
    RightToLeft = 1 << 5,  // drawn from right to left whatever stands around it; blanks are not
    Cased = 1 << 6,        // a Latin letter or the like
    Number = 1 << 7,
    NotDrawn = 1 << 8,  // direction marks and halves of surrogate pairs
    Mirrored = 1 << 9,  // a bracket that faces the other way in text read from right to left
    Paired = 1 << 10,   // a bracket or quote
  };
  static constexpr std::u16string_view brackets = u"()<>[]{}«»《》";
  static constexpr std::u16string_view pairs = u"()[]{}«»《》“”‘’\"\"";

  char16_t isolated = 0;  // a letter's isolated form; any other unit itself
  uint16_t traits = 0;

  bool is(int anyOf) const { return traits & anyOf; }
};

// All of them, so that one look-up tells everything. Made at the first call.
const std::array<ArabicCharacter, 0x10000>& arabicCharacters();

}  // namespace velmora
