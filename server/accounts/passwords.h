#pragma once
#include <string>
#include <string_view>

namespace velmora::server {

// What is kept of a password: its scrypt hash with a salt of its own.
std::string hashPassword(std::string_view password);
bool isPassword(std::string_view password, std::string_view hash);  // false for an empty hash

}  // namespace velmora::server
