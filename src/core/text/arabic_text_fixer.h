#pragma once
#include <string>
#include <string_view>

namespace velmora::ArabicTextFixer {

// Shapes a text in Arabic script for display, each of its paragraphs alone: letters joined, in the order in
// which their glyphs are drawn from left to right. `useHinduNumbers` writes ASCII digits as Arabic-Indic
// ones. `fromTheLeft` keeps the words of a text in the order of an English sentence.
std::string Fix(std::string_view text, bool showTashkeel, bool useHinduNumbers, bool fromTheLeft = false);

}  // namespace velmora::ArabicTextFixer
