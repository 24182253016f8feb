#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Integers and texts by key that survive a restart. Each change is on the disk when the call returns. Main
// thread only.
namespace velmora::Preferences {

bool has(std::string_view key);
void remove(std::string_view key);
int64_t getInt(std::string_view key, int64_t fallback = 0);
void setInt(std::string_view key, int64_t value);
std::string getText(std::string_view key, std::string_view fallback = "");
void setText(std::string_view key, std::string_view value);

}  // namespace velmora::Preferences
