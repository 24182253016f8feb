/*
 * Decodes percent codes in a single pass, so "%2541" becomes "%41" and not "A".
 */
#include "core/percent_decoded.h"

namespace velmora {

namespace {

int hexDigit(char c) {
  return c >= '0' && c <= '9'   ? c - '0'
         : c >= 'a' && c <= 'f' ? c - 'a' + 10
         : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                : -1;
}

}  // namespace

std::string percentDecoded(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    // Both digits must lie inside the text: "%41" gives 4 * 16 + 1 = 65, "A", while a final "%4"
    // is copied unchanged.
    const int high = text[i] == '%' && i + 2 < text.size() ? hexDigit(text[i + 1]) : -1;
    const int low = high >= 0 ? hexDigit(text[i + 2]) : -1;
    if (low >= 0) i += 2;
    plain += low >= 0 ? static_cast<char>(high * 16 + low) : text[i];
  }
  return plain;
}

}  // namespace velmora
