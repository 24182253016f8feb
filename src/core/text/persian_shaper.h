#pragma once
#include <string>
#include <string_view>

// A simpler shaper than ArabicLetterShaper: no vowel signs, ligatures or mirrored brackets. Labels don't use
// it.
namespace velmora::PersianShaper {

// Every line shaped and in drawing order, parted by line feeds, with Arabic-Indic digits in place of ASCII
// ones.
std::string ShapeText(std::string_view text);
std::u16string ShapeLine(std::u16string_view line);
// The form of a letter between its neighbours, which are 0 at the ends of a line.
char16_t GetContextualForm(char32_t previous, char32_t current, char32_t next);
bool IsArabicBlockChar(char16_t unit);

}  // namespace velmora::PersianShaper
