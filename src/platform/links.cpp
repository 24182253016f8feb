/*
 * Sends addresses out of the game. open() first offers an address to showInGame, then
 * openOutside() checks its scheme, and leaveFor() passes it to the opener without a check. The
 * result tells whether somebody took it, which for letters needs a question to the desktop.
 */
#include "platform/links.h"

#include <SDL.h>

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <string_view>

#include "core/log.h"
#include "core/text/text.h"
#include "engine/controls/input.h"

namespace velmora::Links {

namespace {

std::string schemeOf(std::string_view address) {
  // Without a colon the whole address is taken and then fails the size test below. "MailTo:x"
  // gives "mailto", "page.html" gives an empty text.
  std::string scheme(address.substr(0, std::min(address.find(':'), address.size())));
  const bool valid = scheme.size() < address.size() && !scheme.empty() &&
                     std::isalpha(static_cast<unsigned char>(scheme[0])) &&
                     std::ranges::all_of(scheme, [](unsigned char c) {
                       return std::isalnum(c) || c == '+' || c == '-' || c == '.';
                     });
  return valid ? lowerCase(scheme) : "";
}

// The desktop takes every address, also a letter that no program writes.
bool isTaken(const std::string& address) {
  const std::string scheme = schemeOf(address);
  if (scheme != "mailto" && scheme != "sms") return true;
  // The shell sees one of two fixed words here, not the address.
  FILE* answer = popen(("xdg-mime query default x-scheme-handler/" + scheme + " 2>/dev/null").c_str(), "r");
  if (!answer) return false;
  // The query prints the program's name if there is one, so a single character is answer enough.
  const bool found = std::fgetc(answer) != EOF;
  pclose(answer);
  return found;
}

}  // namespace

std::function<bool(const std::string&)> opener = [](const std::string& address) {
  return SDL_OpenURL(address.c_str()) == 0 && isTaken(address);
};

bool open(const std::string& address) { return showInGame(address) || openOutside(address); }

bool openOutside(const std::string& address) {
  const std::string scheme = schemeOf(address);
  if (scheme.empty() || scheme == "file") {
    Log::warning("An address was refused: it has no scheme, or names a file");
    return false;
  }
  return leaveFor(address);
}

bool leaveFor(const std::string& address) {
  Input::tapDone();  // a second one would open it twice
  return opener(address);
}

}  // namespace velmora::Links
