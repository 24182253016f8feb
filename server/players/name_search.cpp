/*
 * Builds an SQL condition and the value for it, which only work together: hasInName() leaves one
 * question mark, and spellingsOf() fills it with a JSON array. A name matches when it contains at
 * least one of the spellings.
 */
#include "server/players/name_search.h"

#include <set>

#include "core/json.h"
#include "core/text/text.h"
#include "core/text/utf8.h"
#include "server/accounts/phone_codes.h"
#include "server/world.h"

namespace velmora::server {

std::string hasInName(const std::string& column) {
  return "EXISTS (SELECT 1 FROM json_each(?) WHERE instr(lower(replace(replace(" + column +
         ", char(0x200C), ''), ' ', '')), lower(replace(value, ' ', ''))))";
}

// Names keep the digits and letters with which they were typed, so all kinds are tried.
std::string spellingsOf(const std::string& typed) {
  std::string persian = plainDigits(withoutHalfSpaces(typed));
  replaceAll(persian, "ي", "ی");
  replaceAll(persian, "ك", "ک");
  std::string arabic = persian;
  replaceAll(arabic, "ی", "ي");
  replaceAll(arabic, "ک", "ك");

  // Two kinds of letters and three of digits make six spellings. The set drops equal ones, so
  // "sam" leaves just one.
  std::set<std::string> all;
  for (const std::string& plain : {persian, arabic})
    for (const char32_t zero : {U'0', U'٠', U'۰'}) {
      std::string spelt;
      for (size_t at = 0; at < plain.size();) {
        const char32_t c = Utf8::next(plain, at);
        // Moves a digit by its distance from zero: 7 becomes "٧" or "۷".
        Utf8::append(spelt, c >= '0' && c <= '9' ? c - '0' + zero : c);
      }
      all.insert(std::move(spelt));
    }
  return Json::array({all.begin(), all.end()}).dump();
}

}  // namespace velmora::server
