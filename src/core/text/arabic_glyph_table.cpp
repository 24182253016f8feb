#include "core/text/arabic_glyph_table.h"

namespace velmora {

const ArabicGlyphTable& ArabicGlyphTable::Instance() {
  static const ArabicGlyphTable table;
  return table;
}

ArabicGlyphTable::ArabicGlyphTable()
    : letters_{
          {0x0621, 0xFE80},  // hamza
          {0x0627, 0xFE8D},  // alef
          {0x0623, 0xFE83},  // alef with hamza above
          {0x0624, 0xFE85},  // waw with hamza
          {0x0625, 0xFE87},  // alef with hamza below
          {0x0649, 0xFBFC},  // alef maksura, drawn as Farsi yeh
          {0x0626, 0xFE89},  // yeh with hamza
          {0x0628, 0xFE8F},  // beh
          {0x062A, 0xFE95},  // teh
          {0x062B, 0xFE99},  // theh
          {0x062C, 0xFE9D},  // jeem
          {0x062D, 0xFEA1},  // hah
          {0x062E, 0xFEA5},  // khah
          {0x062F, 0xFEA9},  // dal
          {0x0630, 0xFEAB},  // thal
          {0x0631, 0xFEAD},  // reh
          {0x0632, 0xFEAF},  // zain
          {0x0633, 0xFEB1},  // seen
          {0x0634, 0xFEB5},  // sheen
          {0x0635, 0xFEB9},  // sad
          {0x0636, 0xFEBD},  // dad
          {0x0637, 0xFEC1},  // tah
          {0x0638, 0xFEC5},  // zah
          {0x0639, 0xFEC9},  // ain
          {0x063A, 0xFECD},  // ghain
          {0x0641, 0xFED1},  // feh
          {0x0642, 0xFED5},  // qaf
          {0x0643, 0xFED9},  // kaf
          {0x0644, 0xFEDD},  // lam
          {0x0645, 0xFEE1},  // meem
          {0x0646, 0xFEE5},  // noon
          {0x0647, 0xFEE9},  // heh
          {0x0648, 0xFEED},  // waw
          {0x06CC, 0xFBFC},  // Farsi yeh
          {0x0622, 0xFE81},  // alef with madda
          {0x0629, 0xFE93},  // teh marbuta
          {0x067E, 0xFB56},  // peh
          {0x0686, 0xFB7A},  // tcheh
          {0x0698, 0xFB8A},  // jeh
          {0x06AF, 0xFB92},  // gaf
          {0x06A9, 0xFB8E},  // keheh
          {0x064A, 0xFEF1},  // yeh
          {0x06A4, 0xFB6A},  // veh
          {0x06C0, 0xFBA4},  // heh with yeh above
      } {}

int ArabicGlyphTable::Convert(int codePoint) const {
  for (const GlyphMapping& letter : letters_) {
    if (letter.from == codePoint) return letter.to;
  }
  return codePoint;
}

}  // namespace velmora
