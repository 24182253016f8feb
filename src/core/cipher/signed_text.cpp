/*
 * Checks a SHA-256 signature over the text before the last dot and hands that text out if the key
 * confirms it. An unreadable key, a missing dot and a wrong signature all give the same empty
 * result.
 */
#include "core/cipher/signed_text.h"

#include <openssl/evp.h>
#include <openssl/x509.h>

#include <memory>

#include "core/cipher/base64.h"

namespace velmora {

std::string readSigned(std::string_view signedText, std::string_view publicKey) {
  auto bytes = [](const std::string_view& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  };
  const std::string der = Base64::decode(publicKey).value_or("");
  // d2i_PUBKEY moves this pointer forward, hence a variable of its own.
  const unsigned char* at = bytes(der);
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      d2i_PUBKEY(nullptr, &at, static_cast<long>(der.size())), EVP_PKEY_free);
  // The text may hold dots itself, Base64 doesn't: "a.b.c" has the text "a.b" and the signature
  // "c".
  const auto dot = signedText.rfind('.');
  if (!key || dot == std::string_view::npos) return {};
  const auto text = signedText.substr(0, dot);
  const auto signature = Base64::decode(signedText.substr(dot + 1)).value_or("");
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  const bool genuine =
      EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha256(), nullptr, key.get()) == 1 &&
      EVP_DigestVerify(context.get(), bytes(signature), signature.size(), bytes(text), text.size()) == 1;
  return genuine ? std::string(text) : "";
}

}  // namespace velmora
