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

bool within(int unit, int first, int last) { return unit >= first && unit <= last; }
bool among(std::u16string_view set, int unit) { return set.find(static_cast<char16_t>(unit)) != set.npos; }

Char describe(int unit) {
  bool script = within(unit, 0x600, 0x60B) || within(unit, 0x620, 0x64A) || within(unit, 0x670, 0x6EF) ||
                within(unit, 0x6FA, 0x6FF) || within(unit, 0x750, 0x77F) || within(unit, 0xFB50, 0xFC3F) ||
                within(unit, 0xFE70, 0xFEFC);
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
      if (!among(kNeverJoinNext, isolated)) traits |= Char::JoinsNext;
      if (isolated != kHamza) traits |= Char::JoinsBack;
    }
  }
  if (category & (U_GC_LU_MASK | U_GC_LL_MASK)) traits |= Char::Cased;
  if (category & U_GC_N_MASK) traits |= Char::Number;
  bool space = (u_isUWhiteSpace(unit) && unit != ' ') || unit == 0x200B;
  bool neutral = category & (U_GC_N_MASK | U_GC_P_MASK | U_GC_S_MASK);
  if (((script || sign || space) && !neutral) || among(kStops, unit)) traits |= Char::RightToLeft;
  if (among(Char::brackets, unit)) traits |= Char::Mirrored;
  if (among(Char::pairs, unit)) traits |= Char::Paired;
  if (within(unit, 0x64B, 0x653) || within(unit, 0xFC60, 0xFC62)) traits |= Char::Tashkeel;
  if (U16_IS_SURROGATE(unit) || unit == 0x200E || unit == 0x200F || unit == 0 || unit == 0xFFFF) {
    traits |= Char::NotDrawn;
  }
  return {static_cast<char16_t>(isolated), static_cast<uint16_t>(traits)};
}

}  // namespace

const std::array<ArabicCharacter, 0x10000>& arabicCharacters() {
  static const auto all = [] {
    auto made = std::make_unique<std::array<Char, 0x10000>>();
    for (int unit = 0; unit < 0x10000; ++unit) (*made)[unit] = describe(unit);
    return made;
  }();
  return *all;
}

}  // namespace velmora
