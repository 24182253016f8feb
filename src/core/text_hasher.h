#pragma once
#include <string>
#include <string_view>

#include "core/json.h"

namespace velmora {

// Small objects in the data folder whose files show neither what they are called nor what they hold. A name
// has at most 32 bytes, such as the id of a round.
namespace TextHasher {

std::string HashName(std::string_view name);  // what the file is called
bool FileExists(std::string_view name);
bool DeleteFile(std::string_view name);  // false when there was none
// Saving keeps the old copy until the new one is whole. Both throw FileError or CipherError.
void SaveEncrypted(const Json& object, std::string_view name);
Json LoadEncrypted(std::string_view name);

}  // namespace TextHasher
}  // namespace velmora
