/*
 * Turns typed phone numbers into plain digits, and keeps the codes that were issued, in memory and
 * by purpose. issue() replaces a code but hands on its remaining guesses, and redeem() uses them
 * up or removes the code once it is right.
 */
#include "server/phone_codes.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>

#include "core/clock.h"
#include "core/random_text.h"
#include "server/signature.h"

namespace velmora::server {

std::string plainPhone(const std::string& typed) {
  std::string digits;
  for (int32_t i = 0, size = static_cast<int32_t>(typed.size()); i < size;) {
    UChar32 c;
    U8_NEXT(typed.data(), i, size, c);
    // Digits of any script count, so "۵" becomes 5. Broken UTF-8 or any other sign makes the whole
    // number empty.
    if (int digit = c < 0 ? -1 : u_charDigitValue(c); digit >= 0)
      digits += static_cast<char>('0' + digit);
    else if (c < 0 || c > 127 ||
             std::string_view("+-. ()").find(static_cast<char>(c)) == std::string_view::npos)
      return {};
  }
  return digits.size() < 6 || digits.size() > 15 ? "" : digits;
}

std::string PhoneCodes::issue(const std::string& purpose) {
  const int64_t now = Clock::unixSeconds();
  auto& code = codes_[purpose];
  // After three wrong attempts the next code starts with 9 guesses instead of 12. At 0, new codes
  // allow no attempt until one has run out.
  const int guesses = code.until > now ? code.guesses : 12;
  code = {randomText(4, "0123456789"), now + 300, std::min(3, guesses), guesses};
  return code.text;
}

bool PhoneCodes::redeem(const std::string& purpose, const std::string& text) {
  auto found = codes_.find(purpose);
  if (found == codes_.end()) return false;
  auto& code = found->second;
  if (code.until <= Clock::unixSeconds() || code.attempts == 0) return false;
  const bool right = same(code.text, text);
  if (right)
    codes_.erase(found);
  else
    --code.attempts, --code.guesses;
  return right;
}

}  // namespace velmora::server
