#pragma once
#include <map>
#include <string>

namespace velmora::server {

// The digits of a phone number as somebody typed it, with their own digits, blanks or dashes. Empty when it
// can't be one.
std::string plainPhone(const std::string& typed);

// Codes of four digits that prove who holds a phone. Each is good once, for five minutes and three attempts.
// Asking for one code after the other doesn't let anybody guess on without end.
class PhoneCodes {
 public:
  std::string issue(const std::string& purpose);  // replaces the one before
  bool redeem(const std::string& purpose, const std::string& code);

 private:
  struct Code {
    std::string text;
    int64_t until = 0;
    int attempts = 0;
    int guesses = 0;  // left for this code and those that replace it while it is good
  };
  std::map<std::string, Code> codes_;
};

}  // namespace velmora::server
