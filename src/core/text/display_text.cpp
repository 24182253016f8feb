/*
 * Prepares stored text for a label in two stages. First, glyphs and levels describe the text in
 * reading order, so that the caller can measure it and choose line starts; then shown cuts the
 * stored text at those starts and converts it to drawing order. The stages take the same decisions
 * from the text, the current language and preserveNumbers, so these must not change between the
 * calls.
 */
#include "core/text/display_text.h"

#include <algorithm>
#include <iterator>

#include "core/localization.h"
#include "core/text/arabic_characters.h"
#include "core/text/arabic_letter_shaper.h"
#include "core/text/persian_text_rules.h"
#include "core/text/text.h"
#include "core/text/utf16.h"
#include "core/text/utf8.h"
#include "core/utils.h"

namespace velmora::DisplayText {
namespace {

// The zero-width non-joiner, and what people type for it.
constexpr std::string_view kNonJoiner = "\u200C";
// Six ordinary characters, beginning with a backslash, not the non-joiner itself.
constexpr std::string_view kTypedNonJoiner = "\\u200c";
constexpr char32_t kNonJoinerCode = 0x200C, kLeftToRightCode = 0x200E;
// Fits into one byte of UTF-8, so single chars can be compared with it and replaced.
constexpr char kLineBreak = ArabicLetterShaper::kLineBreak;

char32_t localDigit(char32_t code, bool arabicText) {
  const bool ascii = code >= '0' && code <= '9';
  const bool arabicIndic = code >= 0x0660 && code <= 0x0669;
  // The low four bits of either kind of digit are its value: '7' is 0x37 and U+0667 ends in 7 too,
  // so both become U+06F7.
  if (Localization::currentLanguage == Language::Fa && (ascii || arabicIndic)) return 0x06F0 + code % 16;
  return ascii && (arabicText || Localization::currentLanguage == Language::Ar) ? 0x0660 + code % 16 : code;
}

// The shaper leaves out what lies beyond the Basic Multilingual Plane, such as emoji. In its place it gets
// characters that mean nothing to anybody, one for both halves of a flag.
class Beyond {
 public:
  static constexpr char32_t kFirst = 0xE000;

  std::string hide(std::string_view text) {
    std::string hidden;
    for (size_t at = 0; at < text.size();) {
      const size_t start = at;
      const char32_t code = Utf8::next(text, at);
      // Looks ahead with a copy of the position, so a lone half takes nothing from the character
      // behind it. Of three halves in a row, the first two form a pair.
      if (size_t next = at; isHalfOfFlag(code) && at < text.size() && isHalfOfFlag(Utf8::next(text, next)))
        at = next;
      // The placeholder's distance from kFirst is the index in signs_, which show uses to find the
      // sign again. When the places are used up, the character is copied as it is.
      if (code >= 0x10000 && signs_.size() < kPlaces) {
        Utf8::append(hidden, kFirst + static_cast<char32_t>(signs_.size()));
        signs_.emplace_back(text.substr(start, at - start));
      } else {
        hidden += text.substr(start, at - start);
      }
    }
    return hidden;
  }
  std::string show(std::string_view hidden) const {
    std::string text;
    for (size_t at = 0; at < hidden.size();) {
      const char32_t code = Utf8::next(hidden, at);
      const size_t place = code - kFirst;
      // For a code below kFirst the subtraction wraps around, hence the first test.
      if (code >= kFirst && place < signs_.size())
        text += signs_[place];
      else
        Utf8::append(text, code);
    }
    return text;
  }

 private:
  static bool isHalfOfFlag(char32_t code) { return code >= 0x1F1E6 && code <= 0x1F1FF; }

  // Ends the placeholders at U+F8FF, the last code of this private use area.
  static constexpr size_t kPlaces = 0x1900;
  std::vector<std::string> signs_;
};

}  // namespace

std::vector<Glyph> glyphs(std::string_view text, bool preserveNumbers) {
  const auto& characters = arabicCharacters();
  const bool shaped = PersianTextRules::IsShaped(text, preserveNumbers);
  const bool arabicDigits = shaped && !PersianTextRules::IsEnglishAroundArabic(text);
  std::vector<TashkeelMark> marks;
  std::u16string letters = ArabicLetterShaper::RemoveTashkeel(Utf16::from(text), marks);
  ArabicLetterShaper::JoinLetters(letters);

  std::vector<Glyph> glyphs;
  glyphs.reserve(letters.size());
  // Counts units of `letters`, from which the vowel signs are gone: a sign doesn't advance it,
  // another character advances it by one, and a surrogate pair by two. Otherwise later characters
  // would get their neighbours' forms.
  size_t letter = 0;
  size_t hiddenUntil = 0;
  for (size_t at = 0; at < text.size();) {
    const auto offset = static_cast<uint32_t>(at);
    // The typed sequence keeps its six glyphs, with code 0, so that offsets still cover the whole
    // text.
    if (text.substr(at).starts_with(kTypedNonJoiner)) hiddenUntil = at + kTypedNonJoiner.size();
    char32_t code = Utf8::next(text, at);
    if (shaped && code < 0x10000) {
      code = characters[code].is(ArabicCharacter::Tashkeel) ? 0 : letters[letter++];
      if (characters[code].is(ArabicCharacter::NotDrawn)) code = 0;
    } else if (shaped) {
      letter += 2;
    }
    if (offset < hiddenUntil || code == kNonJoinerCode || code == kLeftToRightCode) code = 0;
    glyphs.push_back({preserveNumbers ? code : localDigit(code, arabicDigits), offset});
  }
  return glyphs;
}

std::vector<uint8_t> levels(std::string_view text, const std::vector<Glyph>& glyphs, bool preserveNumbers) {
  std::vector<uint8_t> levels(glyphs.size());
  if (!PersianTextRules::IsShaped(text, preserveNumbers)) return levels;
  const bool fromTheLeft = PersianTextRules::IsEnglishAroundArabic(text);
  for (size_t begin = 0, end; begin < glyphs.size(); begin = end + 1) {
    std::u16string paragraph;
    for (end = begin; end < glyphs.size() && glyphs[end].code != '\n'; ++end)
      if (const char32_t code = glyphs[end].code)
        paragraph += static_cast<char16_t>(code < 0x10000 ? code : Beyond::kFirst);
    const std::vector<DirectedLetter> directed = ArabicLetterShaper::MarkDirections(paragraph, fromTheLeft);
    auto next = directed.begin();
    for (size_t i = begin; i < end; ++i)
      if (glyphs[i].code) levels[i] = (next++)->level;
  }
  return levels;
}

std::string shown(std::string_view text, const std::vector<uint32_t>& lineStarts, bool preserveNumbers) {
  std::string lines;
  lines.reserve(text.size() + lineStarts.size());
  for (size_t i = 0; i < lineStarts.size(); ++i) {
    const bool last = i + 1 == lineStarts.size();
    const std::string_view line =
        text.substr(lineStarts[i], last ? text.npos : lineStarts[i + 1] - lineStarts[i]);
    // Clears line breaks that were already in the text, since each one found at the end becomes a
    // line feed.
    std::ranges::replace_copy(line, std::back_inserter(lines), kLineBreak, ' ');
    if (last || lines.empty() || lines.back() == '\n' || lines.back() == '\r') continue;
    // If there are nothing but spaces so far, npos + 1 is 0 and everything is erased.
    lines.erase(lines.find_last_not_of(' ') + 1);
    lines += kLineBreak;
  }
  // Has to happen before FixForDisplay, which shapes around the markers and then removes them.
  replaceAll(lines, kTypedNonJoiner, PersianTextRules::marker);
  replaceAll(lines, kNonJoiner, PersianTextRules::marker);
  Beyond beyond;
  // In UTF-8, bytes from 0xF0 up begin the characters beyond U+FFFF; without any, hiding is
  // skipped.
  const bool hides = std::ranges::any_of(lines, [](unsigned char byte) { return byte >= 0xF0; });
  if (hides) lines = beyond.hide(lines);
  lines = PersianTextRules::FixForDisplay(lines, preserveNumbers);
  if (hides) lines = beyond.show(lines);
  // Comes last because the fixer treats a line feed as the end of a paragraph. With the other
  // break, the laid-out lines of a paragraph are shaped together.
  std::ranges::replace(lines, kLineBreak, '\n');
  return lines;
}

std::string SeparateThousands(std::string_view text) {
  constexpr std::string_view digits = "0123456789";
  size_t start = text.find_first_of(digits);
  if (start == text.npos) return std::string(text);
  size_t end = std::min(text.find_first_not_of(digits, start), text.size());
  if (end - start > 15) return std::string(text);  // no amount; more digits than a double keeps
  // The sign becomes part of the search text: for "-1234 and 1234" only "-1234" is replaced.
  if (start > 0 && text[start - 1] == '-') --start;
  const std::string number(text.substr(start, end - start));
  std::string separated(text);
  replaceAll(separated, number, Utils::FormatThousands(std::stod(number)));
  return separated;
}

}  // namespace velmora::DisplayText
