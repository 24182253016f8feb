#pragma once
#include <string>
#include <string_view>

// How a text in the current language is drawn.
namespace velmora::PersianTextRules {

// Stands for a zero-width non-joiner while a text is shaped: the letters beside it don't join.
inline constexpr std::string_view marker = "********************";

// Begins a text that is read from the left, whatever it holds. It isn't drawn.
inline constexpr std::string_view leftToRight = "\u200E";

// The text as its glyphs are drawn, left to right, its lines parted as they were. Labels use
// DisplayText::shown.
std::string FixForDisplay(std::string_view text, bool preserveNumbers);
bool IsArabicText(std::string_view text);  // holds at least one character of the Arabic script
// Whether the text is shaped: where people read from the right all are, since a score such as "2-1" is read
// from there, too. Numbers that stay as they were typed keep their order.
bool IsShaped(std::string_view text, bool preserveNumbers);
// In an English edition: a text that is read from the left although it holds Arabic words, such as a player's
// name.
bool IsEnglishAroundArabic(std::string_view text);

}  // namespace velmora::PersianTextRules
