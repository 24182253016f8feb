/*
 * Makes HMAC-SHA256 signatures in hexadecimal and chat tokens from them. chatToken() signs the
 * player and the session and puts the session in front. isChatToken() reads the session up to the
 * first dot, builds the token anew and compares both with same(), so a session must not contain a
 * dot itself.
 */
#include "server/net/signature.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>

namespace velmora::server {

std::string sign(std::string_view secret, std::string_view text) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  HMAC(EVP_sha256(), secret.data(), static_cast<int>(secret.size()),
       reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest, &length);
  std::string hex;
  for (unsigned int i = 0; i < length; ++i)
    for (int digit : {digest[i] >> 4, digest[i] & 15}) hex += "0123456789abcdef"[digit];
  return hex;
}

bool same(std::string_view a, std::string_view b) {
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string chatToken(std::string_view secret, std::string_view player, std::string_view session) {
  std::string text(session);
  return text + "." + sign(secret, "chat " + std::string(player) + " " + text).substr(0, 32);
}

bool isChatToken(std::string_view secret, std::string_view player, std::string_view token) {
  auto dot = token.find('.');
  return dot != std::string_view::npos && same(token, chatToken(secret, player, token.substr(0, dot)));
}

}  // namespace velmora::server
