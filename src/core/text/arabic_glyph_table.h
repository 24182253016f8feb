#pragma once
#include <vector>

namespace velmora {

struct GlyphMapping {
  int from;  // a letter as it is written in texts
  int to;    // its isolated presentation form
};

// The letters that the shaper joins.
class ArabicGlyphTable {
 public:
  static const ArabicGlyphTable& Instance();
  int Convert(int codePoint) const;  // any other code point comes back unchanged
  const std::vector<GlyphMapping>& letters() const { return letters_; }

 private:
  ArabicGlyphTable();
  std::vector<GlyphMapping> letters_;
};

}  // namespace velmora
