#pragma once
#include <string>
#include <string_view>

// Secrets that must last, such as sign-in tokens: in a file that only its owner can read, enciphered under a
// key that lies in another folder. A copy of the data folder alone gives nobody away.
namespace velmora::ProtectedStorage {

std::string read(std::string_view name);  // empty when there is none, or when it can't be opened any more
void write(std::string_view name, const std::string& secret);  // throws FileError

}  // namespace velmora::ProtectedStorage
