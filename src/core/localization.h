#pragma once
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Every text that players see, by key, in the language of this edition. Main thread only.
//
// The table is the text resource "localisation": UTF-8, lines ending in a line feed alone, first line
//   "key","en","fa","ar"
// and below it one line for each key, every cell in quotes: "Hour","Hour","ساعت","ساعة". Values to be filled
// in stand as $$name; a line break is written \n and replaced by whoever shows the text. See CsvTable for
// what a cell can hold.
namespace velmora {

enum class Language { Eng = 0, Fa = 1, Ar = 2 };

namespace Localization {

inline const std::vector<Language> ltrLanguages = {Language::Eng};
inline Language currentLanguage = Language::Ar;  // set at start-up only
bool IsLeftToRight();

// Where text resources come from: the text of a name, or none. Set at start-up.
inline std::function<std::optional<std::string>(std::string_view name)> textResource;

// The key itself when the table has no such key. The first look-up loads the table; it throws while that
// fails, and the next one tries again.
std::string GetText(std::string_view key);
// The same with its values filled in: GetText("Friend_Request", {{"$$username", name}}).
using Values = std::initializer_list<std::pair<std::string_view, std::string_view>>;
std::string GetText(std::string_view key, Values values);
bool HasText(std::string_view key);
std::string GetLanguageCode();  // "en", "fa" or "ar"
void LoadTables();

}  // namespace Localization
}  // namespace velmora
