/*
 * Looks up texts by key in the current language's column of a table that the first look-up loads.
 * Filling in values builds on the plain look-up, so a missing key itself becomes the pattern. The
 * loaded columns are shared without a lock, which is why all calls belong on one thread.
 */
#include "core/localization.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/csv_table.h"
#include "core/text/persian_text_rules.h"

namespace velmora::Localization {
namespace {

constexpr std::array<const char*, 3> kCodes = {"en", "fa", "ar"};  // in the order of Language
std::array<CsvTable::Column, 3> texts;
bool isLoaded = false;

CsvTable::Column& currentTexts() {
  if (!isLoaded) LoadTables();
  return texts[static_cast<size_t>(currentLanguage)];
}

}  // namespace

void LoadTables() {
  std::optional<std::string> text = textResource ? textResource("localisation") : std::nullopt;
  if (!text) throw std::runtime_error("the text resource \"localisation\" is missing");
  const CsvTable table(std::move(*text));
  for (size_t i = 0; i < kCodes.size(); ++i) texts[i] = table.GetColumn(kCodes[i]);
  // Set last, so that after an exception above the next look-up loads again.
  isLoaded = true;
}

std::string GetText(std::string_view key) {
  std::string name(key);
  const CsvTable::Column& all = currentTexts();
  auto found = all.find(name);
  return found == all.end() ? name : found->second;
}

std::string GetText(std::string_view key, Values values) {
  const std::string pattern = GetText(key);
  std::string text;
  for (std::string_view rest = pattern; !rest.empty();) {  // in one go: a value may look like a name
    // The first pair whose name fits wins, so a longer name must stand before one that it begins
    // with: with $$a listed ahead of $$ab, "$$ab" gives the value of $$a and then "b". A name must
    // not be empty, or the loop would never advance.
    const auto* found =
        std::ranges::find_if(values, [&](const auto& value) { return rest.starts_with(value.first); });
    const bool isName = found != values.end();
    text += isName ? found->second : rest.substr(0, 1);
    rest.remove_prefix(isName ? found->first.size() : 1);
  }
  // An English sentence stays one, whatever names stand in it.
  const bool mixed = IsLeftToRight() && PersianTextRules::IsArabicText(text);
  return mixed ? std::string(PersianTextRules::leftToRight) + text : text;
}

bool HasText(std::string_view key) { return currentTexts().contains(std::string(key)); }

bool IsLeftToRight() { return std::ranges::count(ltrLanguages, currentLanguage) > 0; }

std::string GetLanguageCode() { return kCodes[static_cast<size_t>(currentLanguage)]; }

}  // namespace velmora::Localization
