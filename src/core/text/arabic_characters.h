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
    RightToLeft = 1 << 5,  // read from the right whatever stands around it
    Latin = 1 << 6,        // a letter that is read from the left
    Number = 1 << 7,
    NotDrawn = 1 << 8,   // direction marks and halves of surrogate pairs
    Ignored = 1 << 9,    // these, but for the two marks that say from where their neighbours are read
    Mirrored = 1 << 10,  // faces the other way in text read from right to left
    Paired = 1 << 11,    // a bracket or quote
    Operator = 1 << 12,  // of a sum; a dash may be one, too
    Blank = 1 << 13,
    Mark = 1 << 14,  // belongs to the character before
  };
  static constexpr std::u16string_view pairs = u"()[]{}«»《》“”‘’\"\"";

  char16_t isolated = 0;  // a letter's isolated form; any other unit itself
  uint16_t traits = 0;

  bool is(int anyOf) const { return traits & anyOf; }
};

// All of them, so that one look-up tells everything. Made at the first call.
const std::array<ArabicCharacter, 0x10000>& arabicCharacters();

}  // namespace velmora
