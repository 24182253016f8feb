/*
 * Fills a table with one entry for each of the 65,536 UTF-16 units and hands out the same
 * reference on every call. An entry joins ICU's properties of the unit with its isolated form,
 * which decides whether it has forms and how it joins. Traits overlap, so callers test the bits
 * they need.
 */
#include "core/text/arabic_characters.h"

#include <unicode/uchar.h>

#include <memory>
#include <string_view>

#include "core/text/arabic_glyph_table.h"
#include "core/text/arabic_letter_shaper.h"

namespace velmora {
namespace {

using Char = ArabicCharacter;

// By isolated form: hamza, the alefs, waws, teh marbuta, dal, thal, reh, zain, jeh, heh with yeh above, and
// lam with alef.
constexpr std::u16string_view kNeverJoinNext =
    u"\uFE80\uFE81\uFE83\uFE85\uFE87\uFE8D\uFE93\uFEA9\uFEAB\uFEAD\uFEAF\uFB8A\uFBA4\uFEED\uFEF5\uFEF7\uFEF9"
    u"\uFEFB";
// The letters of Persian stand apart from the block of the Arabic ones.
constexpr std::u16string_view kPersianLetters = u"\uFB56\uFB6A\uFB7A\uFB8A\uFB8E\uFB92\uFBA4\uFBFC";
constexpr int kHamza = 0xFE80;
constexpr std::u16string_view kStops = u"،؛؟";
constexpr std::u16string_view kOperators = u"+±×÷*^/=<>≤≥≈≠√";
constexpr int kLeftToRightMark = 0x200E, kRightToLeftMark = 0x200F;

bool within(int unit, int first, int last) { return unit >= first && unit <= last; }
bool among(std::u16string_view set, int unit) { return set.find(static_cast<char16_t>(unit)) != set.npos; }

// Hamzas above and below are parts of their letters.
bool isTashkeel(int unit) {
  const bool mark = U_GET_GC_MASK(unit) & U_GC_MN_MASK && unit != 0x654 && unit != 0x655;
  return (within(unit, 0x610, 0x6ED) && mark) || within(unit, 0x6E5, 0x6E6) || within(unit, 0xFC60, 0xFC62);
}

Char describe(int unit) {
  bool tashkeel = isTashkeel(unit);
  // Vowel signs are left out, so they get no joining traits although they stand between letters
  // that join.
  bool script =
      !tashkeel && (within(unit, 0x600, 0x60B) || within(unit, 0x620, 0x64A) || within(unit, 0x670, 0x6EF) ||
                    within(unit, 0x6FA, 0x6FF) || within(unit, 0x750, 0x77F) ||
                    within(unit, 0xFB50, 0xFC3F) || within(unit, 0xFE70, 0xFEFC));
  bool sign = within(unit, 0x60C, 0x61F) || within(unit, 0x64B, 0x65F) || within(unit, 0x66A, 0x66F);
  uint32_t category = U_GET_GC_MASK(unit);
  bool punctuation = category & U_GC_P_MASK;
  int isolated = ArabicLetterShaper::ToIsolatedForm(ArabicGlyphTable::Instance().Convert(unit));
  int traits = 0;

  if (script) {
    traits |= Char::Script;
    if (isolated != kHamza && (within(isolated, 0xFE81, 0xFEFC) || among(kPersianLetters, isolated))) {
      traits |= Char::HasForms;
    }
    if (!punctuation) {
      // Alef U+0627 becomes U+FE8D, which is in the list: it joins back but not next. Hamza does
      // neither.
      if (!among(kNeverJoinNext, isolated)) traits |= Char::JoinsNext;
      if (isolated != kHamza) traits |= Char::JoinsBack;
    }
  }
  if ((category & U_GC_L_MASK && u_charDirection(unit) == U_LEFT_TO_RIGHT) || unit == kLeftToRightMark)
    traits |= Char::Latin;
  if (category & U_GC_N_MASK) traits |= Char::Number;
  if (u_isUWhiteSpace(unit)) traits |= Char::Blank;
  // Digits, punctuation and symbols take no side by their block alone: the percent sign U+066A can
  // so go with its number. The Arabic comma, semicolon and question mark are punctuation too,
  // hence their own list below.
  bool neutral = category & (U_GC_N_MASK | U_GC_P_MASK | U_GC_S_MASK);
  if (((script || sign) && !neutral) || among(kStops, unit) || unit == kRightToLeftMark)
    traits |= Char::RightToLeft;
  if (u_charMirror(unit) != unit) traits |= Char::Mirrored;
  if (among(kOperators, unit)) traits |= Char::Operator;
  if (among(Char::pairs, unit)) traits |= Char::Paired;
  if (u_charDirection(unit) == U_DIR_NON_SPACING_MARK) traits |= Char::Mark;
  if (tashkeel) traits |= Char::Tashkeel;
  if (U16_IS_SURROGATE(unit) || u_hasBinaryProperty(unit, UCHAR_BIDI_CONTROL) || unit == 0 ||
      unit == 0xFFFF) {
    traits |= Char::NotDrawn;
    // The two marks were given Latin and RightToLeft above and must stay in the paragraph to act
    // on their neighbours; they are dropped only when the letters are handed out.
    if (unit != kLeftToRightMark && unit != kRightToLeftMark) traits |= Char::Ignored;
  }
  return {static_cast<char16_t>(isolated), static_cast<uint16_t>(traits)};
}

}  // namespace

const std::array<ArabicCharacter, 0x10000>& arabicCharacters() {
  // Built on the heap, as 256 KiB is much for a stack. The static's initialisation runs once, even
  // with several threads calling.
  static const auto all = [] {
    auto made = std::make_unique<std::array<Char, 0x10000>>();
    for (int unit = 0; unit < 0x10000; ++unit) (*made)[unit] = describe(unit);
    return made;
  }();
  return *all;
}

}  // namespace velmora
