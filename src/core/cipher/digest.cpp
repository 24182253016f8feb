/*
 * Hashes bytes with OpenSSL and returns lowercase hexadecimal text, 32 characters for MD5 and 64
 * for SHA-256.
 */
#include "core/cipher/digest.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace velmora::Digest {

namespace {

std::string digest(std::string_view bytes, const EVP_MD* kind) {
  unsigned char result[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), result, &length, kind, nullptr))
    throw std::runtime_error("this system's OpenSSL refuses a digest");
  std::string text;
  // The upper half of each byte comes first and zeros are kept, so 0x0A gives "0a" and the length
  // is fixed.
  for (unsigned i = 0; i < length; ++i) {
    text += "0123456789abcdef"[result[i] >> 4];
    text += "0123456789abcdef"[result[i] & 15];
  }
  return text;
}

}  // namespace

std::string md5(std::string_view bytes) { return digest(bytes, EVP_md5()); }
std::string sha256(std::string_view bytes) { return digest(bytes, EVP_sha256()); }

}  // namespace velmora::Digest
