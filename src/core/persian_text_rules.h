#pragma once
#include <string>
#include <string_view>

// How a text in the current language is drawn.
namespace velmora::PersianTextRules {

// Stands for a zero-width non-joiner while a text is shaped: the letters beside it don't join.
inline constexpr std::string_view marker = "********************";

// The text as its glyphs are drawn, left to right, its lines parted by line feeds. Labels use
// DisplayText::shown.
std::string FixForDisplay(std::string_view text, bool preserveNumbers);
bool IsArabicText(std::string_view text);  // holds at least one character of the Arabic script
// In an English edition: a text that is read from the left although it holds Arabic words, such as a player's
// name.
bool IsEnglishAroundArabic(std::string_view text);

}  // namespace velmora::PersianTextRules
