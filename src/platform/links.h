#pragma once
#include <functional>
#include <string>

// Opens an address outside the game: pages in the browser, "mailto:" and "sms:" in their programs. The
// address is handed over as one argument, never through a shell. Files and text without a scheme are refused.
namespace velmora::Links {

bool open(const std::string& address);  // false when it was refused, or is a letter that nothing here writes

// Shows a page of the game's own sites inside the game, since a browser may not trust their certificate;
// false for all other addresses. Set at start-up.
inline std::function<bool(const std::string& address)> showInGame = [](auto&) { return false; };
bool openOutside(const std::string& address);  // also such a page
bool leaveFor(const std::string& address);     // whatever it is: for the game's own files

// Who opens them; tests put themselves here.
extern std::function<bool(const std::string& address)> opener;

}  // namespace velmora::Links
