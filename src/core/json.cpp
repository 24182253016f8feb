/*
 * Implements the Json value and its way from and to text, with the nlohmann library behind it.
 * Parsing checks the nesting, lets the library build a document and copies that into Json through
 * JsonBridge; dump goes the opposite way. The kind tells which field counts: number_ for whole
 * numbers and booleans, real_ for doubles, text_, items_ or members_ for the rest. Strict
 * conversions throw JsonError, and their overloads with a fallback wrap them.
 */
#include "core/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace velmora {

using Document = nlohmann::ordered_json;

struct JsonBridge {
  // Calls itself for each level of nesting and relies on parse having refused texts that are too
  // deep.
  static Json read(const Document& from) {
    switch (from.type()) {
      case Document::value_t::boolean:
        return from.get<bool>();
      case Document::value_t::number_integer:
        return from.get<int64_t>();
      case Document::value_t::number_unsigned: {
        auto value = from.get<uint64_t>();
        // Up to 9223372036854775807 a number stays whole; one more doesn't fit int64_t and becomes
        // a double, which may lose its last digits.
        if (value > static_cast<uint64_t>(std::numeric_limits<int64_t>::max()))
          return static_cast<double>(value);
        return static_cast<int64_t>(value);
      }
      case Document::value_t::number_float:
        return from.get<double>();
      case Document::value_t::string:
        return from.get_ref<const std::string&>();
      case Document::value_t::array: {
        Json to = Json::array();
        to.items_.reserve(from.size());
        for (const auto& item : from) to.items_.push_back(read(item));
        return to;
      }
      case Document::value_t::object: {
        Json to = Json::object();
        to.members_.reserve(from.size());
        // Appends without looking for the key, because the document holds each key once: of
        // {"a":1,"a":2} it has kept the 2.
        for (const auto& [key, value] : from.items()) to.members_.emplace_back(key, read(value));
        return to;
      }
      default:
        return {};
    }
  }

  static Document write(const Json& from) {
    switch (from.kind_) {
      case Json::Kind::Null:
        return nullptr;
      case Json::Kind::Bool:
        return from.number_ != 0;
      case Json::Kind::Int:
        return from.number_;
      case Json::Kind::Double:
        return from.real_;
      case Json::Kind::Text:
        return from.text_;
      case Json::Kind::Array: {
        Document to = Document::array();
        for (const auto& item : from.items_) to.push_back(write(item));
        return to;
      }
      case Json::Kind::Object: {
        Document to = Document::object();
        for (const auto& [key, value] : from.members_) to[key] = write(value);
        return to;
      }
    }
    return nullptr;
  }
};

namespace {

// What operator[] refers to when there is no such member or item. Being null itself, it lets
// value["a"]["b"] run through without a check for "a".
const Json kNothing;

// Ten levels would do for every reply; a hundred stops a hostile one from exhausting the stack.
constexpr int kDeepest = 100;

// Counts brackets before the recursive copying begins. Those inside strings don't count, and a
// backslash skips the character behind it, so that an escaped quote doesn't end the string. A
// hundred open brackets pass, the next one doesn't.
bool tooDeep(std::string_view text) {
  int depth = 0;
  bool quoted = false;
  for (size_t i = 0; i < text.size(); ++i) {
    char c = text[i];
    if (quoted) {
      if (c == '\\')
        ++i;
      else if (c == '"')
        quoted = false;
    } else if (c == '"')
      quoted = true;
    else if (c == '[' || c == '{') {
      if (++depth > kDeepest) return true;
    } else if (c == ']' || c == '}')
      --depth;
  }
  return false;
}

std::string_view trimmed(std::string_view text) {
  auto first = text.find_first_not_of(" \t\r\n");
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

template <class Number>
std::optional<Number> number(std::string_view text) {
  text = trimmed(text);
  // std::from_chars doesn't accept a plus sign.
  if (text.starts_with('+')) text.remove_prefix(1);
  Number value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number must fill the whole text: "12a" gives none, and so does "1.5" when a whole number
  // is asked for.
  if (error != std::errc() || end != text.data() + text.size() || text.empty()) return {};
  if constexpr (std::is_floating_point_v<Number>)
    if (!std::isfinite(value)) return {};  // somebody may be called Nan
  return value;
}

bool equalIgnoringCase(std::string_view a, std::string_view b) {
  // Lowers the case of a alone, so b must be given in lower case.
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return std::tolower(static_cast<unsigned char>(x)) == y; });
}

template <class Read>
auto orElse(const Json& value, Read read, decltype(read()) fallback) -> decltype(read()) {
  if (value.isNull()) return fallback;  // the usual case, without the price of an exception
  try {
    return read();
  } catch (const JsonError&) {
    return fallback;
  }
}

}  // namespace

Json Json::array(std::vector<Json> items) {
  Json made;
  made.kind_ = Kind::Array;
  made.items_ = std::move(items);
  return made;
}

Json Json::object(std::initializer_list<Member> members) {
  Json made;
  made.kind_ = Kind::Object;
  made.members_ = members;
  return made;
}

std::optional<Json> Json::parse(std::string_view text) {
  if (tooDeep(text)) return {};
  // The false turns exceptions off: a broken text comes back as a discarded document.
  auto document = Document::parse(text, nullptr, false);
  if (document.is_discarded()) return {};
  return JsonBridge::read(document);
}

std::string Json::dump(int indent) const {
  // Invalid UTF-8 in a text is written as the replacement character; the library's default would
  // throw.
  return JsonBridge::write(*this).dump(indent, ' ', false, Document::error_handler_t::replace);
}

bool Json::empty() const {
  switch (kind_) {
    case Kind::Null:
      return true;
    case Kind::Text:
      return text_.empty();
    case Kind::Array:
      return items_.empty();
    case Kind::Object:
      return members_.empty();
    default:
      // Numbers and booleans aren't empty, not even 0 and false.
      return false;
  }
}

int64_t Json::toInt64() const {
  if (kind_ == Kind::Int || kind_ == Kind::Bool) return number_;
  std::optional<double> real;
  if (kind_ == Kind::Double) real = real_;
  if (kind_ == Kind::Text) {
    // Tried before the double, which can't hold every large number: "9007199254740993" would end
    // in 2.
    if (auto whole = number<int64_t>(text_)) return *whole;
    real = number<double>(text_);
  }
  // The bound lies just below 2^63, about 9.22e18, beyond which the conversion would overflow.
  // Written with a negation, the test also refuses NaN, which fails every comparison.
  if (!real || !(std::abs(*real) < 9.2e18)) throw JsonError("not a whole number: " + dump().substr(0, 40));
  // Rounds to the nearest whole number, by default halves to the even one: 2.5 gives 2 and 3.5
  // gives 4.
  return std::llrint(*real);
}

int Json::toInt() const {
  int64_t value = toInt64();
  // Checked before the cast, so that 3000000000 throws and doesn't turn into another number.
  if (value < std::numeric_limits<int>::min() || value > std::numeric_limits<int>::max())
    throw JsonError("number out of range: " + std::to_string(value));
  return static_cast<int>(value);
}

double Json::toDouble() const {
  if (kind_ == Kind::Double) return real_;
  if (kind_ == Kind::Int || kind_ == Kind::Bool) return static_cast<double>(number_);
  if (kind_ == Kind::Text)
    if (auto value = number<double>(text_)) return *value;
  throw JsonError("not a number: " + dump().substr(0, 40));
}

bool Json::toBool() const {
  if (kind_ == Kind::Bool || kind_ == Kind::Int) return number_ != 0;
  if (kind_ == Kind::Double) return real_ != 0;
  if (kind_ == Kind::Text) {
    auto text = trimmed(text_);
    if (equalIgnoringCase(text, "true")) return true;
    if (equalIgnoringCase(text, "false")) return false;
    // Numbers in texts count as well: "0.0" is false and "2" is true.
    if (auto value = number<double>(text)) return *value != 0;
  }
  throw JsonError("neither true nor false: " + dump().substr(0, 40));
}

std::string Json::toText() const {
  switch (kind_) {
    case Kind::Text:
      return text_;
    case Kind::Bool:
      return number_ ? "true" : "false";
    case Kind::Int:
    case Kind::Double:
      return dump();
    default:
      throw JsonError("not a text");
  }
}

int Json::toInt(int fallback) const {
  return orElse(
      *this, [&] { return toInt(); }, fallback);
}
int64_t Json::toInt64(int64_t fallback) const {
  return orElse(
      *this, [&] { return toInt64(); }, fallback);
}
double Json::toDouble(double fallback) const {
  return orElse(
      *this, [&] { return toDouble(); }, fallback);
}
bool Json::toBool(bool fallback) const {
  return orElse(
      *this, [&] { return toBool(); }, fallback);
}
std::string Json::toText(std::string_view fallback) const {
  return orElse(
      *this, [&] { return toText(); }, std::string(fallback));
}

// Counts items or members. A text gives 0 whatever its length, so size() and empty() don't answer
// the same question for it.
size_t Json::size() const { return kind_ == Kind::Array ? items_.size() : members_.size(); }

const Json& Json::operator[](std::string_view key) const {
  for (const auto& [name, value] : members_)
    if (name == key) return value;
  return kNothing;
}

const Json& Json::operator[](size_t index) const {
  // An object can be read by position too, in the order of its members.
  if (kind_ == Kind::Object) return index < members_.size() ? members_[index].second : kNothing;
  return index < items_.size() ? items_[index] : kNothing;
}

bool Json::has(std::string_view key) const {
  return std::any_of(members_.begin(), members_.end(), [&](const Member& m) { return m.first == key; });
}

const std::vector<Json>& Json::items() const { return items_; }
const std::vector<Json::Member>& Json::members() const { return members_; }

Json& Json::at(std::string_view key) {
  // A value of another kind is replaced by an empty object, and what it held is lost. A missing
  // key is then added as null. The returned reference holds until the members change, as a growing
  // vector moves them.
  if (kind_ != Kind::Object) *this = object();
  for (auto& [name, value] : members_)
    if (name == key) return value;
  return members_.emplace_back(std::string(key), Json()).second;
}

Json& Json::at(size_t index) {
  // Unlike the access by key, this one doesn't add what is missing.
  if (index >= items_.size()) throw JsonError("no item " + std::to_string(index));
  return items_[index];
}

Json& Json::set(std::string_view key, Json value) {
  at(key) = std::move(value);
  return *this;
}

Json& Json::add(Json value) {
  // As with at(key), a value of another kind gives way, here to an empty array.
  if (kind_ != Kind::Array) *this = array();
  items_.push_back(std::move(value));
  return *this;
}

void Json::erase(std::string_view key) {
  std::erase_if(members_, [&](const Member& m) { return m.first == key; });
}

bool Json::operator==(const Json& other) const {
  // A whole number and a double are compared by value, so 1 equals 1.0.
  if (isNumber() && other.isNumber() && kind_ != other.kind_) return toDouble() == other.toDouble();
  if (kind_ != other.kind_) return false;
  if (kind_ == Kind::Double) return real_ == other.real_;
  // Members are compared in their order: {"a":1,"b":2} and {"b":2,"a":1} are not equal.
  return number_ == other.number_ && text_ == other.text_ && items_ == other.items_ &&
         members_ == other.members_;
}

}  // namespace velmora
