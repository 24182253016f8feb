#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What a label needs to show a text in Arabic script: the joined forms for breaking it into lines, and then
// the lines in the order in which their glyphs are drawn, left to right. Labels store texts as they are
// written and read; offsets count bytes of that stored text.
namespace velmora::DisplayText {

struct Glyph {
  char32_t code;    // as drawn; 0 when the character is not drawn and takes no room
  uint32_t offset;  // where its character starts
};

// One for each character, line feeds included, in reading order: measure a line by the sum of their widths.
// `preserveNumbers` keeps ASCII digits; otherwise they follow the language.
std::vector<Glyph> glyphs(std::string_view text, bool preserveNumbers);

// Of each of the text's glyphs, how deep it lies in text of the other direction: odd ones are read from the
// right.
std::vector<uint8_t> levels(std::string_view text, const std::vector<Glyph>& glyphs, bool preserveNumbers);

// The whole text as it is drawn: each laid-out line, given by the offset of its first character, in drawing
// order, with a line feed between them. Draw them without wrapping or reordering again.
std::string shown(std::string_view text, const std::vector<uint32_t>& lineStarts, bool preserveNumbers);

// Writes the first number of the text, and wherever else its digits stand, with thousands separators. Labels
// that ask for it lay out the result in place of the stored text, so that the separators have room.
std::string SeparateThousands(std::string_view text);

}  // namespace velmora::DisplayText
