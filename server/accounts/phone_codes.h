#pragma once
#include <map>
#include <optional>
#include <string>

namespace velmora::server {

// Arabic, Persian and other digits become those that codes and numbers are stored with.
std::string plainDigits(const std::string& typed);
// The digits of a phone number as somebody typed it, with their own digits, blanks or dashes. Empty when it
// can't be one.
std::string plainPhone(const std::string& typed);

// Codes of four digits that prove who holds a phone, for five minutes. Each is good for one device, which may
// come with it again, since the reply can get lost. How often somebody may guess is for Guesses to say.
class PhoneCodes {
 public:
  // Asked again soon, the same one: who asks for codes to another's phone doesn't spoil those of its owner.
  std::string issue(const std::string& purpose);
  bool redeem(const std::string& purpose, const std::string& code, const std::string& device);

 private:
  struct Code {
    std::string text;
    int64_t until = 0;
    std::optional<std::string> usedBy = {};
  };
  std::map<std::string, Code> codes_;
};

}  // namespace velmora::server
