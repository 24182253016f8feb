/*
 * Makes and checks salted password hashes, kept as salt, "$" and key in Base64. Both go through
 * scrypt, where two at most run at once, and both turn digits into plain ones first.
 */
#include "server/accounts/passwords.h"

#include <openssl/evp.h>

#include <semaphore>
#include <stdexcept>

#include "core/cipher/base64.h"
#include "core/cipher/random_text.h"
#include "server/accounts/phone_codes.h"
#include "server/net/signature.h"

namespace velmora::server {

namespace {

// Each takes a core and 16 MB for a while, so they don't crowd out everything else.
std::counting_semaphore turns(2);

std::string scrypt(std::string_view password, std::string_view salt) {
  unsigned char key[32];
  // scrypt needs about 128 x 16384 x 8 bytes, which is 16 MB. kMemory is the limit above which
  // OpenSSL refuses, so a higher cost may need a higher limit.
  constexpr uint64_t kCost = 16384, kBlock = 8, kParallel = 1, kMemory = 64 << 20;
  turns.acquire();
  const int done =
      EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                     salt.size(), kCost, kBlock, kParallel, kMemory, key, sizeof key);
  // Given back before the result is checked, so that the throw doesn't keep a turn.
  turns.release();
  if (done != 1) throw std::runtime_error("can't hash a password");
  return Base64::encode({reinterpret_cast<const char*>(key), sizeof key});
}

}  // namespace

std::string hashPassword(const std::string& password) {
  auto salt = randomText(16, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789");
  return salt + "$" + scrypt(plainDigits(password), salt);
}

bool isPassword(const std::string& password, std::string_view hash) {
  // The salt's alphabet has no "$", so the first one ends it.
  const auto end = hash.find('$');
  if (end == std::string_view::npos) return false;
  auto fits = [&](const std::string& typed) {
    return same(hash.substr(end + 1), scrypt(typed, hash.substr(0, end)));
  };
  const std::string plain = plainDigits(password);
  return fits(plain) || (plain != password && fits(password));  // it may have been kept as it was typed
}

}  // namespace velmora::server
