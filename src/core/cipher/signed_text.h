#pragma once
#include <string>
#include <string_view>

namespace velmora {

// Of a "text.signature", the text; empty when the signature isn't that of the key, given as Base64 DER.
std::string readSigned(std::string_view signedText, std::string_view publicKey);

}  // namespace velmora
