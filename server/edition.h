#pragma once
#include <string>
#include <string_view>

namespace velmora::server {

// The language of a player's client. Players of different editions never meet: each edition has categories,
// opponents and rank lists of its own.
enum class Edition { Arabic, Persian, English };

inline Edition editionOf(std::string_view language) {
  return language == "fa"             ? Edition::Persian
         : language.starts_with("en") ? Edition::English
                                      : Edition::Arabic;
}
inline const char* nameOf(Edition edition) {
  return edition == Edition::Persian ? "fa" : edition == Edition::English ? "en" : "ar";
}

// One text in the three languages.
template <class Text>
struct In3 {
  Text ar, fa, en;
  const Text& in(Edition edition) const {
    return edition == Edition::Persian ? fa : edition == Edition::English ? en : ar;
  }
  bool operator==(const In3&) const = default;
};
using Words = In3<std::string>;
using Phrase = In3<const char*>;

}  // namespace velmora::server
