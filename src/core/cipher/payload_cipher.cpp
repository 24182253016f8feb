/*
 * Turns a short text into a token and back by XOR with a key, the MD5 of the id and the three
 * parts. Enciphering wraps the result twice: the body becomes Base64, a colon and the
 * initialisation text follow, and the whole becomes Base64 again. Decrypt opens both layers and
 * derives its key from the initialisation text found in the token, while the key and salt parts
 * come from its own settings.
 */
#include "core/cipher/payload_cipher.h"

#include "core/cipher/base64.h"
#include "core/cipher/digest.h"
#include "core/settings.h"
#include "core/text/utf16.h"

namespace velmora {

namespace {

std::string orElse(std::string_view text, const std::string& fallback) {
  return text.empty() ? fallback : std::string(text);
}

// Works on UTF-16 units, as the server does. Zeros at the start of the result are dropped, all but the last.
std::string exclusiveOr(std::string_view text, std::string_view key) {
  std::u16string result;
  size_t position = 0;
  for (char16_t unit : Utf16::from(text)) {
    // The key starts over when the text is longer. It must not be empty, since the remainder by
    // zero is undefined; XorTransform refuses such a key before it deciphers.
    unit ^= static_cast<unsigned char>(key[position++ % key.size()]);
    if (!result.empty() || unit != u'0') result += unit;
  }
  if (result.empty() && !text.empty()) return "0";
  return Utf16::toUtf8(result);
}

}  // namespace

PayloadCipher PayloadCipher::GetInstance() {
  return PayloadCipher({Settings::text("cipher.keyPart"), Settings::text("cipher.saltPart"),
                        Settings::text("cipher.initText")});
}

std::string PayloadCipher::XorTransform(std::string_view text, std::string_view id, bool decrypting,
                                        std::string_view key, std::string_view keyPart,
                                        std::string_view saltPart) const {
  if (decrypting) {
    if (key.empty()) throw CipherError("no key to decipher with");
    return exclusiveOr(text, key);
  }
  // The empty initialisation text makes DeriveKey take parts_.initText, the same one that the next
  // line puts into the token, so Decrypt arrives at the same key.
  auto body = exclusiveOr(text, DeriveKey(id, {}, keyPart, saltPart));
  return ToBase64(ToBase64(body) + ":" + parts_.initText);
}

std::string PayloadCipher::Decrypt(std::string_view token, std::string_view id) const {
  auto [body, ivText] = SplitPayload(token);
  return XorTransform(body, id, true, DeriveKey(id, ivText));
}

std::string PayloadCipher::DeriveKey(std::string_view id, std::string_view ivText, std::string_view keyPart,
                                     std::string_view saltPart) const {
  return Md5Hex(std::string(id) + orElse(keyPart, parts_.keyPart) + orElse(ivText, parts_.initText) +
                orElse(saltPart, parts_.saltPart));
}

std::pair<std::string, std::string> PayloadCipher::SplitPayload(std::string_view token) {
  auto frame = FromBase64(token);
  // Base64 has no colon, so the first one ends the body even if the initialisation text holds
  // another.
  auto colon = frame.find(':');
  if (colon == std::string::npos) throw CipherError("not an enciphered text");
  return {FromBase64(std::string_view(frame).substr(0, colon)), frame.substr(colon + 1)};
}

std::string PayloadCipher::Md5Hex(std::string_view text) {
  std::string ascii;
  for (char c : text) {
    auto byte = static_cast<uint8_t>(c);
    // "é" is the bytes C3 A9: C3 gives the question mark and A9 adds nothing.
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
  return Utf16::toUtf8(Utf16::from(*bytes));
}

}  // namespace velmora
