/*
 * Keeps all secrets as one JSON object in a single AES-encrypted file. Nothing is cached: each
 * read and each write opens the whole file again, and a write puts the whole object back with one
 * entry changed.
 */
#include "platform/protected_storage.h"

#include "core/cipher/aes_cipher.h"
#include "core/cipher/random_text.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"

namespace velmora::ProtectedStorage {

namespace {

std::string file() { return Files::dataFolder() + "/protected"; }
std::string keyFile() { return Files::configFolder() + "/protected.key"; }

Json open() {
  auto bytes = Files::read(file());
  // No file yet is the ordinary first start, so it gives no warning.
  if (!bytes) return {};
  try {
    if (auto secrets = Json::parse(AesCipher::Decrypt(*bytes, Files::read(keyFile()).value_or(""))))
      return *secrets;
  } catch (const CipherError&) {
  }
  Log::warning("the protected storage can't be opened and starts empty");
  return {};
}

}  // namespace

std::string read(std::string_view name) { return open()[name].toText(""); }

void write(std::string_view name, const std::string& secret) {
  auto secrets = open();
  secrets.set(name, secret);
  auto key = Files::read(keyFile()).value_or("");
  // A key of any other length is replaced. The new one is stored before the data: if that throws,
  // the old data file is still untouched.
  if (key.size() != 32) {
    key = randomText(32, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789");
    Files::write(keyFile(), key, Files::Access::Private);
  }
  Files::write(file(), AesCipher::Encrypt(secrets.dump(), key), Files::Access::Private);
}

}  // namespace velmora::ProtectedStorage
