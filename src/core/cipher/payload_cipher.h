#pragma once
#include <string>
#include <string_view>
#include <utility>

#include "core/cipher/cipher_error.h"

namespace velmora {

// The light text cipher that client and game server share. A token is made from a short text and an id that
// both sides know, such as a player's or a question's. Leading zeros don't survive it: "05" comes back as
// "5".
class PayloadCipher {
 public:
  // The three values that must be equal on both sides.
  struct Parts {
    std::string keyPart, saltPart, initText;
  };

  explicit PayloadCipher(Parts parts) : parts_(std::move(parts)) {}
  static PayloadCipher GetInstance();  // with the parts of the settings

  // Enciphering, it returns the token of the text under the id. Deciphering, it returns the bare text that
  // the key opens; id and parts play no role. Missing parts are the own ones.
  std::string XorTransform(std::string_view text, std::string_view id, bool decrypting = false,
                           std::string_view key = {}, std::string_view keyPart = {},
                           std::string_view saltPart = {}) const;
  std::string Decrypt(std::string_view token, std::string_view id) const;
  std::string DeriveKey(std::string_view id, std::string_view ivText, std::string_view keyPart = {},
                        std::string_view saltPart = {}) const;

  // Into body and initialisation text.
  static std::pair<std::string, std::string> SplitPayload(std::string_view token);
  static std::string Md5Hex(std::string_view text);
  static std::string ToBase64(std::string_view text);
  static std::string FromBase64(std::string_view text);  // bad UTF-8 inside becomes the replacement character

 private:
  Parts parts_;
};

}  // namespace velmora
