/*
 * Encrypts and decrypts text with AES in CBC mode through OpenSSL. Encrypt puts the initialization
 * vector before the encrypted text, and Decrypt takes it from there, so the two must agree on that
 * layout. Both check their arguments first and then share run, where the length of the key selects
 * the cipher.
 */
#include "core/cipher/aes_cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

namespace velmora::AesCipher {

namespace {

constexpr size_t kBlock = 16;

const unsigned char* bytesOf(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

const EVP_CIPHER* cipherFor(std::string_view key) {
  switch (key.size()) {
    case 16:
      return EVP_aes_128_cbc();
    case 24:
      return EVP_aes_192_cbc();
    case 32:
      return EVP_aes_256_cbc();
    default:
      throw CipherError("an AES key has 16, 24 or 32 bytes");
  }
}

// `iv` must hold 16 bytes: OpenSSL gets only a pointer and no length.
std::string run(bool encrypting, std::string_view text, std::string_view key, std::string_view iv) {
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                          EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes, so one spare block is enough: 20 bytes become 32, and 32 become
  // 48.
  std::string result(text.size() + kBlock, 0);
  auto* out = reinterpret_cast<unsigned char*>(result.data());
  int length = 0, rest = 0;
  // The steps depend on each other and stop at the first failure. The final one writes behind
  // `length` and, when decrypting, fails on wrong padding.
  if (!context ||
      !EVP_CipherInit_ex(context.get(), cipherFor(key), nullptr, bytesOf(key), bytesOf(iv), encrypting) ||
      !EVP_CipherUpdate(context.get(), out, &length, bytesOf(text), static_cast<int>(text.size())) ||
      !EVP_CipherFinal_ex(context.get(), out + length, &rest))
    throw CipherError(encrypting ? "can't encrypt" : "damaged data or another key");
  result.resize(static_cast<size_t>(length + rest));
  return result;
}

void check(std::string_view text, std::string_view textName, std::string_view key) {
  if (text.empty()) throw CipherError("missing argument: " + std::string(textName));
  if (key.empty()) throw CipherError("missing argument: Key");
}

}  // namespace

std::string Encrypt(std::string_view plainText, std::string_view key) {
  check(plainText, "Input", key);
  // Drawn anew for each call, so the same text and key give different results.
  std::string iv(kBlock, 0);
  if (RAND_bytes(reinterpret_cast<unsigned char*>(iv.data()), kBlock) != 1)
    throw CipherError("no random numbers");
  return iv + run(true, plainText, key, iv);
}

std::string Decrypt(std::string_view cipherData, std::string_view key) {
  check(cipherData, "cipherText", key);
  // Exactly 16 bytes are too few as well, since even the shortest text fills a block behind the
  // vector.
  if (cipherData.size() <= kBlock) throw CipherError("encrypted data too short");
  auto text = run(false, cipherData.substr(kBlock), key, cipherData.substr(0, kBlock));
  constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
  return text.starts_with(kByteOrderMark) ? text.substr(kByteOrderMark.size()) : text;
}

}  // namespace velmora::AesCipher
