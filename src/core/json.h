#pragma once
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velmora {

// A value that can't be read as what was asked for, such as an object where a number should be.
struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One JSON value. Objects keep the order of their keys. Reading is lenient, as the server's habits ask: "12"
// counts as 12, 1 and "true" as true, and a key that isn't there reads as an empty value.
class Json {
 public:
  using Member = std::pair<std::string, Json>;

  Json() = default;
  Json(std::nullptr_t) {}
  Json(bool value) : kind_(Kind::Bool), number_(value) {}
  Json(int value) : kind_(Kind::Int), number_(value) {}
  Json(int64_t value) : kind_(Kind::Int), number_(value) {}
  Json(double value) : kind_(Kind::Double), real_(value) {}
  Json(const char* value) : kind_(Kind::Text), text_(value) {}
  Json(std::string_view value) : kind_(Kind::Text), text_(value) {}
  Json(std::string value) : kind_(Kind::Text), text_(std::move(value)) {}
  static Json array(std::vector<Json> items = {});
  static Json object(std::initializer_list<Member> members = {});

  // None when the text isn't one whole JSON value.
  static std::optional<Json> parse(std::string_view text);
  // Invalid UTF-8 is written as the replacement character.
  std::string dump(int indent = -1) const;

  bool isNull() const { return kind_ == Kind::Null; }
  bool isNumber() const { return kind_ == Kind::Int || kind_ == Kind::Double; }
  bool isText() const { return kind_ == Kind::Text; }
  bool isArray() const { return kind_ == Kind::Array; }
  bool isObject() const { return kind_ == Kind::Object; }
  // No value at all: null, "", [] or {}. The server sends these interchangeably; 0 and false are values.
  bool empty() const;

  // Without a fallback these throw JsonError for what can't be converted, null included.
  int toInt() const;
  int64_t toInt64() const;
  double toDouble() const;
  bool toBool() const;
  std::string toText() const;  // any scalar
  // With one they never throw.
  int toInt(int fallback) const;
  int64_t toInt64(int64_t fallback) const;
  double toDouble(double fallback) const;
  bool toBool(bool fallback) const;
  std::string toText(std::string_view fallback) const;

  // Items of an array, or values of an object, in order; 0 for everything else.
  size_t size() const;
  const Json& operator[](std::string_view key) const;  // an empty value when there is none
  const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[static_cast<size_t>(index)]; }
  bool has(std::string_view key) const;
  const std::vector<Json>& items() const;      // none unless this is an array
  const std::vector<Member>& members() const;  // none unless this is an object

  // Changing. A null value becomes an object or array at the first set or add.
  Json& set(std::string_view key, Json value);
  Json& at(std::string_view key);  // made when there is none
  Json& at(size_t index);          // throws JsonError outside the array
  Json& add(Json value);
  void erase(std::string_view key);

  bool operator==(const Json& other) const;

 private:
  enum class Kind : uint8_t { Null, Bool, Int, Double, Text, Array, Object };
  friend struct JsonBridge;

  Kind kind_ = Kind::Null;
  union {
    int64_t number_ = 0;
    double real_;
  };
  std::string text_;
  std::vector<Json> items_;
  std::vector<Member> members_;
};

}  // namespace velmora
