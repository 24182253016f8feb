/*
 * Turns values into text as they are added and writes the fields as one request body. Order and
 * duplicates survive, since the fields are kept in a vector and not in a map.
 */
#include "net/form.h"

#include <charconv>
#include <iterator>

namespace velmora {

Form::Value::Value(double number) {
  char digits[400];  // the longest double has 309 before the point
  const auto write = [&](auto value) {
    // Without a precision, to_chars writes the shortest digits that read back as the same number.
    // So 0.1f gives "0.1", where its double would give "0.10000000149011612".
    text.assign(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr);
  };
  // A float has fewer digits than the double that it becomes.
  if (const auto narrow = static_cast<float>(number); narrow == number)
    write(narrow);
  else
    write(number);
}

namespace {

bool standsForItself(char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_' ||
         c == '.' || c == '*';
}

void encode(std::string& to, std::string_view text) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  for (char c : text) {
    // Bytes from 128 up may be negative as char and would index outside kDigits. The two bytes C3
    // A9 become "%C3%A9".
    auto byte = static_cast<unsigned char>(c);
    if (standsForItself(c))
      to += c;
    else if (c == ' ')
      to += '+';
    else
      to.append({'%', kDigits[byte >> 4], kDigits[byte & 15]});
  }
}

}  // namespace

std::string Form::operator[](std::string_view name) const {
  for (const auto& [key, text] : fields_)
    if (key == name) return text;
  return {};
}

std::string Form::encoded() const {
  std::string body;
  for (const auto& [name, text] : fields_) {
    // Each field adds at least "=", so an empty body means that this is the first.
    if (!body.empty()) body += '&';
    encode(body, name);
    body += '=';
    encode(body, text);
  }
  return body;
}

}  // namespace velmora
