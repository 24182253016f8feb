#pragma once
#include <string>
#include <string_view>

namespace velmora::ArabicTextFixer {

// Shapes a text in Arabic script for display, each of its lines alone: letters joined, in the order in which
// their glyphs are drawn from left to right. `useHinduNumbers` writes ASCII digits as Arabic-Indic ones.
std::string Fix(std::string_view text, bool showTashkeel, bool useHinduNumbers);

}  // namespace velmora::ArabicTextFixer
