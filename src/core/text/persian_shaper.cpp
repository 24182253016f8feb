#include "core/text/persian_shaper.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "core/text/arabic_glyph_table.h"
#include "core/text/utf16.h"

namespace velmora::PersianShaper {
namespace {

struct Letter {
  std::array<char16_t, 4> forms;  // isolated, final, initial, medial
  bool joinsNext;                 // all of them join the letter before
};

constexpr char16_t kHamza = 0x0621, kAlefMaksura = 0x0649, kIsolatedAlefMaksura = 0xFEEF;
// Alefs, waws, dal, thal, reh, zain, jeh, teh marbuta, alef maksura and heh with yeh above.
constexpr std::u32string_view kJoinOnlyBefore = U"اآأإؤدذرزژوةىۀ";
// Written alone, these are drawn in their isolated presentation form, the others as they are.
constexpr std::u32string_view kIsolatedAsForm = U"يةىؤأإكئ";

// Each letter under its own code point and under its isolated form.
std::unordered_map<char32_t, Letter> makeLetters() {
  std::unordered_map<char32_t, Letter> letters;
  for (const auto& [from, to] : ArabicGlyphTable::Instance().letters()) {
    if (from == kHamza) continue;
    const auto isolated = static_cast<char16_t>(from == kAlefMaksura ? kIsolatedAlefMaksura : to);
    const auto form = [&](int offset) { return static_cast<char16_t>(isolated + offset); };
    Letter letter{{isolated, form(1), form(2), form(3)}, true};
    if (kJoinOnlyBefore.find(from) != kJoinOnlyBefore.npos)
      letter = {{isolated, form(1), isolated, form(1)}, false};
    letters[isolated] = letter;
    if (kIsolatedAsForm.find(from) == kIsolatedAsForm.npos) letter.forms[0] = static_cast<char16_t>(from);
    letters[from] = letter;
  }
  return letters;
}

const Letter* find(char32_t codePoint) {
  static const auto letters = makeLetters();
  auto found = letters.find(codePoint);
  return found == letters.end() ? nullptr : &found->second;
}

}  // namespace

std::string ShapeText(std::string_view text) {
  std::string shaped;
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find_first_of("\r\n", start), text.size());
    std::u16string line = ShapeLine(Utf16::from(text.substr(start, end - start)));
    for (char16_t& unit : line) {
      if (unit >= '0' && unit <= '9') unit += 0x0660 - '0';
    }
    if (start > 0) shaped += '\n';
    shaped += Utf16::toUtf8(line);
    start = end + (text.substr(end, 2) == "\r\n" ? 2 : 1);
  }
  return shaped;
}

std::u16string ShapeLine(std::u16string_view line) {
  std::u16string shaped;
  size_t run = 0;  // the characters of other scripts at the end, which keep their order
  for (size_t i = 0; i < line.size(); ++i) {
    if (!IsArabicBlockChar(line[i])) {
      shaped += line[i];
      continue;
    }
    std::reverse(shaped.begin() + run, shaped.end());
    shaped += GetContextualForm(i > 0 ? line[i - 1] : 0, line[i], i + 1 < line.size() ? line[i + 1] : 0);
    run = shaped.size();
  }
  std::reverse(shaped.begin() + run, shaped.end());
  std::reverse(shaped.begin(), shaped.end());
  return shaped;
}

char16_t GetContextualForm(char32_t previous, char32_t current, char32_t next) {
  const Letter* letter = find(current);
  if (!letter) return static_cast<char16_t>(current);
  const Letter* before = find(previous);
  return letter->forms[(before && before->joinsNext ? 1 : 0) + (find(next) ? 2 : 0)];
}

bool IsArabicBlockChar(char16_t unit) {
  return (unit >= 0x0600 && unit <= 0x06FF) || (unit >= 0xFE70 && unit <= 0xFEFF);
}

}  // namespace velmora::PersianShaper
