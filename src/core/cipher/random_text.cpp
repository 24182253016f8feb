#include "core/cipher/random_text.h"

#include <openssl/rand.h>

#include <stdexcept>

namespace velmora {

std::string randomText(size_t length, std::string_view alphabet) {
  std::string text;
  while (text.size() < length) {
    unsigned char byte;
    if (RAND_bytes(&byte, 1) != 1) throw std::runtime_error("no random numbers on this system");
    // The last, incomplete round of the alphabet would favour its first letters.
    if (byte < 256 / alphabet.size() * alphabet.size()) text += alphabet[byte % alphabet.size()];
  }
  return text;
}

}  // namespace velmora
