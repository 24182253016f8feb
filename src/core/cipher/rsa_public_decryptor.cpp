/*
 * Reads an RSA public key from a blob and raises each block of 128 bytes to the public exponent,
 * modulo the key's modulus. The constructor checks the blob and stores both numbers; Decrypt
 * leaves them unchanged and builds its big numbers anew in each call.
 */
#include "core/cipher/rsa_public_decryptor.h"

#include <openssl/bn.h>

#include <memory>

#include "core/cipher/cipher_error.h"

namespace velmora {

namespace {

constexpr size_t kBlock = 128;
constexpr size_t kExponentAt = 16, kModulusAt = 20;

using Number = std::unique_ptr<BIGNUM, decltype(&BN_free)>;

Number number(std::string_view bytes) {
  auto* value = BN_bin2bn(reinterpret_cast<const unsigned char*>(bytes.data()),
                          static_cast<int>(bytes.size()), nullptr);
  return {value, BN_free};
}

}  // namespace

RsaPublicDecryptor::RsaPublicDecryptor(std::string_view blob) {
  if (blob.size() != kModulusAt + kBlock || blob.substr(8, 4) != "RSA1")
    throw CipherError("not an RSA public key");
  auto byte = [&](size_t at) { return static_cast<unsigned>(static_cast<unsigned char>(blob[at])); };
  // Least significant byte first: 01 00 01 gives 1 + 65536 = 65537.
  exponent_ = byte(kExponentAt) | byte(kExponentAt + 1) << 8 | byte(kExponentAt + 2) << 16;
  // Read backwards up to the 20 bytes of header, because BN_bin2bn expects the most significant
  // byte first.
  modulus_.assign(blob.rbegin(), blob.rend() - kModulusAt);
}

std::string RsaPublicDecryptor::Decrypt(std::string_view data, bool trim) const {
  std::unique_ptr<BN_CTX, decltype(&BN_CTX_free)> context(BN_CTX_new(), BN_CTX_free);
  Number modulus = number(modulus_), exponent(BN_new(), BN_free), result(BN_new(), BN_free);
  BN_set_word(exponent.get(), exponent_);

  std::string text;
  for (; data.size() >= kBlock; data.remove_prefix(kBlock)) {
    Number block = number(data.substr(0, kBlock));
    if (!BN_mod_exp(result.get(), block.get(), exponent.get(), modulus.get(), context.get()))
      throw CipherError("can't open an RSA block");
    // BN_num_bytes doesn't count leading zero bytes, so a block may yield fewer than 128 bytes.
    std::string bytes(static_cast<size_t>(BN_num_bytes(result.get())), 0);
    BN_bn2bin(result.get(), reinterpret_cast<unsigned char*>(bytes.data()));
    text += bytes;
  }
  // The length 5 keeps the zero byte in the set. If nothing else is left, npos + 1 is 0 and the
  // whole text goes.
  if (trim) text.erase(text.find_last_not_of(std::string_view(" \t\r\n\0", 5)) + 1);
  return text;
}

}  // namespace velmora
