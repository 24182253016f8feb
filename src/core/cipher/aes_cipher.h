#pragma once
#include <string>
#include <string_view>

#include "core/cipher/cipher_error.h"

namespace velmora {

// Text that this device keeps for itself. The encrypted form is 16 random bytes followed by the text in
// AES-CBC; the key has 16, 24 or 32 bytes.
namespace AesCipher {

// Both throw CipherError: for an empty argument, a key of another length, damaged data.
std::string Encrypt(std::string_view plainText, std::string_view key);
std::string Decrypt(std::string_view cipherData, std::string_view key);

}  // namespace AesCipher
}  // namespace velmora
