#pragma once
#include <string>
#include <string_view>

namespace velmora::server {

// What is kept of a password: its scrypt hash with a salt of its own. Nobody sees which keyboard's digits
// they type, so those make no difference.
std::string hashPassword(const std::string& password);
bool isPassword(const std::string& password, std::string_view hash);  // false for an empty hash

}  // namespace velmora::server
