/*
 * Maps a name to its SHA-256 digest, equal names to equal digests.
 */
#include "core/cipher/text_hasher.h"

#include "core/cipher/digest.h"

namespace velmora {

std::string TextHasher::HashName(std::string_view name) { return Digest::sha256(name); }

}  // namespace velmora
