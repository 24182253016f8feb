/*
 * Checks that the cipher reads back its own output under keys of 16, 24 and 32 bytes, opens a
 * fixed message, and answers unusable keys or data with CipherError.
 */
#include "core/cipher/aes_cipher.h"

#include <gtest/gtest.h>

using namespace velmora;

namespace {
const std::string kKey = "0123456789abcdef";
}

TEST(AesCipher, ReadsBackWhatItWrote) {
  for (auto key : {kKey, kKey + "01234567", kKey + kKey})
    for (std::string text : {"x", "fifteen letters", "sixteen letters!", "أهلاً وسهلاً"}) {
      auto data = AesCipher::Encrypt(text, key);
      // The 16-byte IV comes first, then the padded text. Padding adds 1 to 16 bytes, so 15
      // letters give 32 bytes and 16 give 48.
      EXPECT_EQ(data.size(), 16 + 16 * (text.size() / 16 + 1));
      EXPECT_EQ(AesCipher::Decrypt(data, key), text);
    }
  // A new IV for each call makes equal texts differ.
  EXPECT_NE(AesCipher::Encrypt("same", kKey), AesCipher::Encrypt("same", kKey));
}

TEST(AesCipher, OpensAKnownMessage) {
  // AES-128-CBC of "hello" under an IV of zeros, made with the openssl program.
  const char data[] =
      "\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"
      "\x67\x4c\x7e\xf3\x8e\x78\xca\xbd\x9c\xec\x9c\x12\x58\x23\xa6\x39";
  // The length is explicit because the data contains zero bytes.
  EXPECT_EQ(AesCipher::Decrypt({data, 32}, kKey), "hello");
}

TEST(AesCipher, RefusesWhatItCannotOpen) {
  auto data = AesCipher::Encrypt("text", kKey);
  for (auto wrong : {std::string(), data.substr(0, 10), data.substr(0, 16), data.substr(0, 31), data + "x"})
    EXPECT_THROW(AesCipher::Decrypt(wrong, kKey), CipherError) << wrong.size();
  EXPECT_THROW(AesCipher::Encrypt("", kKey), CipherError);
  EXPECT_THROW(AesCipher::Encrypt("text", ""), CipherError);
  EXPECT_THROW(AesCipher::Encrypt("text", "short"), CipherError);
}
