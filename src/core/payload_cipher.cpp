/*
 * Enciphers text by XOR with a key derived from an id and three configured parts, and reverses it.
 * The enciphered form is Base64 around the Base64 body, a colon and the init text. Decrypt splits
 * that frame first, because the init text found in it goes into the key.
 */
#include "core/payload_cipher.h"

#include <unicode/unistr.h>

#include "core/base64.h"
#include "core/digest.h"
#include "core/settings.h"

namespace velmora {

namespace {

std::string orElse(std::string_view text, const std::string& fallback) {
  return text.empty() ? fallback : std::string(text);
}

// Works on UTF-16 units, as the server does. Zeros at the start of the result are dropped, all but the last.
std::string exclusiveOr(std::string_view text, std::string_view key) {
  auto units = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
  icu::UnicodeString result;
  for (int32_t i = 0; i < units.length(); ++i) {
    // The key repeats along the text and must not be empty, since its size is the divisor. Its
    // index follows the input position, so a dropped zero doesn't shift it.
    auto unit =
        static_cast<char16_t>(units[i] ^ static_cast<uint8_t>(key[static_cast<size_t>(i) % key.size()]));
    // For example, "Q" (0x51) with key byte "a" (0x61) gives 0x30, a "0", which is left out while
    // nothing stands before it.
    if (!result.isEmpty() || unit != u'0') result.append(unit);
  }
  if (result.isEmpty() && !units.isEmpty()) return "0";
  std::string utf8;
  return result.toUTF8String(utf8);
}

}  // namespace

PayloadCipher PayloadCipher::GetInstance() {
  return PayloadCipher({Settings::text("cipher.keyPart"), Settings::text("cipher.saltPart"),
                        Settings::text("cipher.initText")});
}

std::string PayloadCipher::XorTransform(std::string_view text, std::string_view id, bool decrypting,
                                        std::string_view key, std::string_view keyPart,
                                        std::string_view saltPart) const {
  // This direction uses only the key it is given; the other ignores that argument and derives its
  // own from the id.
  if (decrypting) {
    if (key.empty()) throw CipherError("no key to decipher with");
    return exclusiveOr(text, key);
  }
  // With no init text passed, the key takes the one in parts_, the same that is appended to the
  // frame below.
  auto body = exclusiveOr(text, DeriveKey(id, {}, keyPart, saltPart));
  return ToBase64(ToBase64(body) + ":" + parts_.initText);
}

std::string PayloadCipher::Decrypt(std::string_view token, std::string_view id) const {
  auto [body, ivText] = SplitPayload(token);
  return XorTransform(body, id, true, DeriveKey(id, ivText));
}

std::string PayloadCipher::DeriveKey(std::string_view id, std::string_view ivText, std::string_view keyPart,
                                     std::string_view saltPart) const {
  // The order of the four pieces is part of the key: both directions must join them alike.
  return Md5Hex(std::string(id) + orElse(keyPart, parts_.keyPart) + orElse(ivText, parts_.initText) +
                orElse(saltPart, parts_.saltPart));
}

std::pair<std::string, std::string> PayloadCipher::SplitPayload(std::string_view token) {
  auto frame = FromBase64(token);
  // Base64 has no colon, so the first one ends the body, even if the init text holds others.
  auto colon = frame.find(':');
  if (colon == std::string::npos) throw CipherError("not an enciphered text");
  return {FromBase64(std::string_view(frame).substr(0, colon)), frame.substr(colon + 1)};
}

std::string PayloadCipher::Md5Hex(std::string_view text) {
  std::string ascii;
  for (char c : text) {
    auto byte = static_cast<uint8_t>(c);
    if (byte < 0x80)
      ascii += c;
    else if (byte >= 0xC0)
      ascii += '?';  // one for each character: its later bytes are below that
  }
  return Digest::md5(ascii);
}

std::string PayloadCipher::ToBase64(std::string_view text) { return Base64::encode(text); }

std::string PayloadCipher::FromBase64(std::string_view text) {
  auto bytes = Base64::decode(text);
  if (!bytes) throw CipherError("not Base64");
  std::string utf8;
  // The round trip through UTF-16 turns invalid UTF-8 into replacement characters.
  return icu::UnicodeString::fromUTF8(icu::StringPiece(bytes->data(), static_cast<int32_t>(bytes->size())))
      .toUTF8String(utf8);
}

}  // namespace velmora
