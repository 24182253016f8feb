/*
 * Stores JSON objects encrypted in the data folder, with both the file's name and the key derived
 * from the caller's name. Loading therefore needs exactly the name used for saving.
 */
#include "core/text_hasher.h"

#include "core/aes_cipher.h"
#include "core/digest.h"
#include "core/files.h"

namespace velmora::TextHasher {

namespace {

std::string pathOf(std::string_view name) { return Files::dataFolder() + "/" + HashName(name); }

// The name backwards, filled up to a length that AES takes.
std::string MakeKey(std::string_view name) {
  std::string key(name.rbegin(), name.rend());
  // Rounds up to a multiple of 16: 5 characters become 16, 16 stay 16 and 20 become 32.
  key.resize((key.size() + 15) / 16 * 16, '=');
  return key;
}

}  // namespace

std::string HashName(std::string_view name) { return Digest::sha256(name); }

bool FileExists(std::string_view name) { return Files::exists(pathOf(name)); }

bool DeleteFile(std::string_view name) { return FileExists(name) && Files::remove(pathOf(name)); }

void SaveEncrypted(const Json& object, std::string_view name) {
  Files::write(pathOf(name), AesCipher::Encrypt(object.dump(), MakeKey(name)));
}

Json LoadEncrypted(std::string_view name) {
  auto bytes = Files::read(pathOf(name));
  // A missing file and content that doesn't parse both end in a FileError, told apart by the
  // message.
  if (!bytes) throw FileError("no file for this name");
  auto object = Json::parse(AesCipher::Decrypt(*bytes, MakeKey(name)));
  if (!object) throw FileError("damaged file");
  return *object;
}

}  // namespace velmora::TextHasher
