/*
 * Holds one elliptic-curve private key, signs text with it and gets the text back out of what was
 * signed. The constructor obtains the key once, from a PEM file or freshly made, and the methods
 * after that only use it. Signing appends the Base64 signature to the text, and read checks
 * against the same public half that publicKey gives out.
 */
#include "server/shop/store_key.h"

#include <openssl/pem.h>
#include <openssl/x509.h>

#include <stdexcept>

#include "core/cipher/base64.h"
#include "core/cipher/signed_text.h"
#include "core/files.h"

namespace velmora::server {

namespace {

using Context = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;
using Bytes = std::unique_ptr<BIO, decltype(&BIO_free_all)>;

const unsigned char* bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

void need(bool done) {
  if (!done) throw std::runtime_error("the store's key doesn't work");
}

// Text that holds no readable PEM key counts like a missing file: a new key is made and written in
// its place, and what the former key signed no longer matches. With an empty name nothing is
// written, so such signatures last only as long as this key object.
std::shared_ptr<EVP_PKEY> keyIn(const std::string& file) {
  const std::string kept = file.empty() ? "" : Files::readIfThere(file).value_or("");
  const Bytes read(BIO_new_mem_buf(kept.data(), static_cast<int>(kept.size())), BIO_free_all);
  if (auto* key = kept.empty() ? nullptr : PEM_read_bio_PrivateKey(read.get(), nullptr, nullptr, nullptr))
    return {key, EVP_PKEY_free};
  std::shared_ptr<EVP_PKEY> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  need(key != nullptr);
  if (file.empty()) return key;
  const Bytes pem(BIO_new(BIO_s_mem()), BIO_free_all);
  need(PEM_write_bio_PrivateKey(pem.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr));
  char* text = nullptr;
  const auto size = BIO_get_mem_data(pem.get(), &text);
  Files::write(file, {text, static_cast<size_t>(size)}, Files::Access::Private);
  return key;
}

}  // namespace

StoreKey::StoreKey(const std::string& file) : key_(keyIn(file)) {}

std::string StoreKey::publicKey() const {
  unsigned char* der = nullptr;
  // With a null pointer passed in, OpenSSL allocates the buffer itself, so it has to go back
  // through OPENSSL_free once Base64 has copied it.
  const int size = i2d_PUBKEY(key_.get(), &der);
  need(size > 0);
  auto text = Base64::encode({reinterpret_cast<char*>(der), static_cast<size_t>(size)});
  OPENSSL_free(der);
  return text;
}

std::string StoreKey::signedText(std::string_view text) const {
  const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // This size is only the upper limit, 72 bytes for P-256. ECDSA signatures in DER vary in length,
  // so the string is cut to the real size before it is encoded.
  std::string signature(static_cast<size_t>(EVP_PKEY_get_size(key_.get())), 0);
  size_t size = signature.size();
  need(EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, key_.get()) == 1 &&
       EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, bytes(text),
                      text.size()) == 1);
  signature.resize(size);
  return std::string(text) + "." + Base64::encode(signature);
}

std::string StoreKey::read(std::string_view signedText) const { return readSigned(signedText, publicKey()); }

}  // namespace velmora::server
