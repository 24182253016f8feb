#pragma once
#include <functional>
#include <string>

// Opens an address outside the game: pages in the browser, "mailto:" and "sms:" in their programs. The
// address is handed over as one argument, never through a shell. Files and text without a scheme are refused.
namespace velmora::Links {

bool open(const std::string& address);  // false when it was refused

// Who opens them; tests put themselves here.
extern std::function<bool(const std::string& address)> opener;

}  // namespace velmora::Links
