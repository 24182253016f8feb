#pragma once
#include <string>
#include <string_view>

namespace velmora {

// Opens texts that were closed with the private half of an RSA key of 1024 bits: plain RSA, block by block.
class RsaPublicDecryptor {
 public:
  // The key in the form of a public-key blob of 148 bytes. Throws CipherError for anything else.
  explicit RsaPublicDecryptor(std::string_view blob);

  // The texts of all whole blocks, joined; a rest is ignored. Trimmed, white space and zero bytes at the end
  // are dropped.
  std::string Decrypt(std::string_view data, bool trim = false) const;

 private:
  std::string modulus_;  // most significant byte first
  unsigned exponent_;
};

}  // namespace velmora
