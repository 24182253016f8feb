#pragma once
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velmora {

// Names and texts in the order in which they were added, as the game server and the analytics services take
// them: numbers in decimal, "True" and "False".
//
//   Form form{{"game_id", game.id}, {"accepted", true}};
//   if (paid) form.add("extra_game", 1);
class Form {
 public:
  struct Value {
    Value(std::string text) : text(std::move(text)) {}
    Value(std::string_view text) : text(text) {}
    Value(const char* text) : text(text) {}
    template <std::integral Number>
    Value(Number number) : text(std::to_string(number)) {}
    Value(double number);  // written out, without an exponent
    Value(bool yes) : text(yes ? "True" : "False") {}
    std::string text;
  };

  Form() = default;
  Form(std::initializer_list<std::pair<std::string_view, Value>> fields) {
    for (const auto& [name, value] : fields) add(name, value);
  }
  // A name may stand there twice.
  Form& add(std::string_view name, Value value) {
    fields_.emplace_back(name, std::move(value.text));
    return *this;
  }

  using Field = std::pair<std::string, std::string>;
  const std::vector<Field>& fields() const { return fields_; }
  std::string operator[](std::string_view name) const;  // the first of that name; empty when there is none

  std::string encoded() const;  // application/x-www-form-urlencoded

 private:
  std::vector<Field> fields_;
};

}  // namespace velmora
