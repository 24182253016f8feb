/*
 * Brings typed digits and phone numbers into one form, and issues and redeems short codes. Codes
 * are kept by purpose, so issue and redeem must be given the same text.
 */
#include "server/accounts/phone_codes.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "core/cipher/random_text.h"
#include "core/clock.h"
#include "server/net/signature.h"

namespace velmora::server {

std::string plainDigits(const std::string& typed) {
  std::string plain;
  for (int32_t i = 0, size = static_cast<int32_t>(typed.size()); i < size;) {
    const int32_t start = i;
    UChar32 c;
    U8_NEXT(typed.data(), i, size, c);
    // Whatever isn't a digit is copied byte for byte, broken UTF-8 included.
    if (int digit = c < 0 ? -1 : u_charDigitValue(c); digit >= 0)
      plain += static_cast<char>('0' + digit);
    else
      plain.append(typed, static_cast<size_t>(start), static_cast<size_t>(i - start));
  }
  return plain;
}

std::string plainPhone(const std::string& typed) {
  std::string digits;
  for (const char c : plainDigits(typed))
    if (c >= '0' && c <= '9')
      digits += c;
    else if (std::string_view("+-. ()").find(c) == std::string_view::npos)
      return {};
  return digits.size() < 6 || digits.size() > 15 ? "" : digits;
}

std::string PhoneCodes::issue(const std::string& purpose) {
  constexpr int64_t kLife = 300, kLeast = 120;
  const int64_t now = Clock::unixSeconds();
  std::erase_if(codes_, [&](const auto& entry) { return entry.second.until <= now; });
  auto& code = codes_[purpose];
  // A code from 1000 ends at 1300. Until 1180 the same one is given again; later, or once used, a
  // new one. A fresh entry has `until` 0 and so gets its code here too.
  if (code.until < now + kLeast || code.usedBy) code = {randomText(4, "0123456789"), now + kLife};
  return code.text;
}

bool PhoneCodes::redeem(const std::string& purpose, const std::string& text, const std::string& device) {
  auto found = codes_.find(purpose);
  if (found == codes_.end()) return false;
  auto& code = found->second;
  if (code.until <= Clock::unixSeconds() || !same(code.text, text)) return false;
  // Without a device a code works once, as nobody can show that it is the same device again.
  if (code.usedBy && (device.empty() || code.usedBy != device)) return false;
  code.usedBy = device;
  return true;
}

}  // namespace velmora::server
