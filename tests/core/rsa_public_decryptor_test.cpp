/*
 * Checks that the decryptor opens blocks closed with the matching private key and joins their
 * texts. Sender makes a new key pair for the test, hands out the public half as a blob and closes
 * texts, so no key has to be stored.
 */
#include "core/cipher/rsa_public_decryptor.h"

#include <gtest/gtest.h>
#include <openssl/bn.h>
#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/rsa.h>

#include "core/cipher/cipher_error.h"

using namespace velmora;

namespace {

// A fresh key pair that closes blocks as their sender does.
class Sender {
 public:
  Sender() : key_(EVP_RSA_gen(1024)) {
    EVP_PKEY_get_bn_param(key_, OSSL_PKEY_PARAM_RSA_N, &modulus_);
    EVP_PKEY_get_bn_param(key_, OSSL_PKEY_PARAM_RSA_D, &secret_);
  }
  ~Sender() {
    EVP_PKEY_free(key_);
    BN_free(modulus_);
    BN_clear_free(secret_);
  }

  // A header of 20 bytes, its length given because it contains zeros, and then the modulus with
  // its lowest byte first.
  std::string blob() const {
    std::string modulus(128, 0);
    BN_bn2lebinpad(modulus_, reinterpret_cast<unsigned char*>(modulus.data()), 128);
    return std::string("\x06\x02\0\0\0\xA4\0\0RSA1\0\x04\0\0\x01\0\x01\0", 20) + modulus;
  }

  // Raises the text, read as one big number, to the private exponent, without any padding scheme.
  // The number must be smaller than the modulus, or the remainder would lose the text; 127 bytes
  // always fit.
  std::string close(std::string_view text) const {
    BN_CTX* context = BN_CTX_new();
    BIGNUM* number =
        BN_bin2bn(reinterpret_cast<const unsigned char*>(text.data()), int(text.size()), nullptr);
    BN_mod_exp(number, number, secret_, modulus_, context);
    std::string block(128, 0);
    BN_bn2binpad(number, reinterpret_cast<unsigned char*>(block.data()), 128);
    BN_free(number);
    BN_CTX_free(context);
    return block;
  }

 private:
  EVP_PKEY* key_;
  // Null at first, so that OpenSSL allocates both numbers; the destructor frees them.
  BIGNUM *modulus_ = nullptr, *secret_ = nullptr;
};

}  // namespace

TEST(RsaPublicDecryptor, JoinsTheTextsOfWholeBlocks) {
  Sender sender;
  RsaPublicDecryptor opener(sender.blob());
  auto first = sender.close("مرحبا "), second = sender.close("world \n");
  EXPECT_EQ(opener.Decrypt(""), "");
  EXPECT_EQ(opener.Decrypt(first), "مرحبا ");
  EXPECT_EQ(opener.Decrypt(first + second), "مرحبا world \n");
  // The 44 bytes at the end don't fill a block of 128 and are ignored.
  EXPECT_EQ(opener.Decrypt(first + second + std::string(44, 'x')), "مرحبا world \n");
  EXPECT_EQ(opener.Decrypt(first + second, true), "مرحبا world");
}

TEST(RsaPublicDecryptor, RefusesWhatIsNoKey) {
  EXPECT_THROW(RsaPublicDecryptor(""), CipherError);
  // 148 is the right length, 20 + 128, so it is the content that must be refused.
  EXPECT_THROW(RsaPublicDecryptor(std::string(148, 0)), CipherError);
}
