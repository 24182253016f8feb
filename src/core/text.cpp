/*
 * Works in place and searches on behind each insertion, so `to` may contain `from`.
 */
#include "core/text.h"

namespace velmora {

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size())) {
    text.replace(at, from.size(), to);
  }
}

}  // namespace velmora
