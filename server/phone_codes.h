#pragma once
#include <map>
#include <string>

namespace velmora::server {

// The digits of a phone number as somebody typed it, with their own digits, blanks or dashes. Empty when it
// can't be one.
std::string plainPhone(const std::string& typed);

// Codes of four digits that prove who holds a phone. Each is good once, for five minutes and three attempts.
class PhoneCodes {
 public:
  std::string issue(const std::string& purpose);  // replaces the one before
  bool redeem(const std::string& purpose, const std::string& code);

 private:
  struct Code {
    std::string text;
    int64_t until;
    int attempts;
  };
  std::map<std::string, Code> codes_;
};

}  // namespace velmora::server
