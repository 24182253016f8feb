#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "core/csv_table.h"
#include "core/files.h"
#include "core/json.h"
#include "core/text/arabic_characters.h"
#include "core/text/utf16.h"

// The words of the game, as they lie in assets/: complete, alike in all languages, and known to whoever asks
// for them.
namespace velmora {
namespace {

namespace fs = std::filesystem;
const fs::path kSource = SOURCE_DIR;

struct Texts {
  CsvTable::Column english, persian, arabic;

  Texts() {
    CsvTable table(Files::read(kSource / "assets/localisation.csv").value());
    english = table.GetColumn("en");
    persian = table.GetColumn("fa");
    arabic = table.GetColumn("ar");
  }
};

const Texts& texts() {
  static const Texts all;
  return all;
}

// What a translation must keep: the places for values and the line breaks.
std::multiset<std::string> fixedParts(const std::string& text) {
  std::multiset<std::string> found;
  for (size_t at = 0; (at = text.find_first_of("$\\", at)) != text.npos;) {
    size_t end = at + 2;
    while (text[at] == '$' && end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    found.insert(text.substr(at, end - at));
    at = end;
  }
  return found;
}

// Characters that the shaper would drop or leave unjoined, or that belong to the other language's keyboard.
std::string unfit(const std::string& text, std::u16string_view foreign) {
  static constexpr std::u16string_view kSigns = u"،؟ءٔ\u200c";
  std::u16string found;
  for (char16_t unit : Utf16::from(text)) {
    const bool drawn = (unit >= u' ' && unit <= u'~') || kSigns.find(unit) != kSigns.npos ||
                       arabicCharacters()[unit].is(ArabicCharacter::HasForms);
    if (!drawn || foreign.find(unit) != foreign.npos) found += unit;
  }
  return Utf16::toUtf8(found);
}

TEST(GameTexts, EveryKeyHasItsTextInAllLanguages) {
  std::istringstream lines(Files::read(kSource / "assets/localisation.csv").value());
  std::set<std::string> keys;
  std::string line;
  std::getline(lines, line);
  EXPECT_EQ(line, R"("key","en","fa","ar")");
  while (std::getline(lines, line)) {
    if (line.empty()) continue;
    const std::string key = line.substr(1, line.find('"', 1) - 1);
    EXPECT_EQ(std::ranges::count(line, '"'), 8) << "not four cells in quotes: " << line;
    EXPECT_EQ(line.find(R"("")"), line.npos) << "an empty cell: " << line;
    EXPECT_TRUE(keys.insert(key).second) << "twice in the table: " << key;
  }
  EXPECT_EQ(keys.size(), texts().arabic.size());
}

TEST(GameTexts, TranslationsKeepValuesAndLineBreaks) {
  for (auto& [key, english] : texts().english) {
    EXPECT_EQ(fixedParts(english), fixedParts(texts().persian.at(key))) << key;
    EXPECT_EQ(fixedParts(english), fixedParts(texts().arabic.at(key))) << key;
  }
}

TEST(GameTexts, EveryCharacterCanBeDrawn) {
  for (auto& [key, text] : texts().persian) EXPECT_EQ(unfit(text, u"يكىة"), "") << key << ": " << text;
  for (auto& [key, text] : texts().arabic) EXPECT_EQ(unfit(text, u"یکپچژگ\u200c"), "") << key << ": " << text;
  for (auto& [key, text] : texts().english) EXPECT_EQ(unfit(text, u"،؟\u200c"), "") << key << ": " << text;
}

using KeysInUse = std::map<std::string, fs::path>;  // each with a file that names it

// Calls `take` with what stands between the opening and the first of the closing characters, for every such
// place in the files of the folder.
template <typename Take>
void eachBetween(const fs::path& folder, const std::string& opening, const char* closing, const Take& take) {
  if (!fs::exists(folder)) return;
  for (auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    const std::string content = Files::read(entry.path()).value();
    for (size_t at = 0; (at = content.find(opening, at)) != content.npos;) {
      at += opening.size();
      take(content.substr(at, content.find_first_of(closing, at) - at), entry.path().filename());
    }
  }
}

KeysInUse keysInCode() {
  KeysInUse keys;
  const auto take = [&](const std::string& argument, const fs::path& file) {
    if (argument.find('+') != argument.npos) return;  // a key put together from parts
    for (size_t from = 0; (from = argument.find('"', from)) != argument.npos;) {
      const size_t to = argument.find('"', from + 1);
      if (to == argument.npos) break;
      keys.emplace(argument.substr(from + 1, to - from - 1), file);
      from = to + 1;
    }
  };
  // The first argument alone: the others are values, or what a popup says below its title.
  for (const char* call : {"GetText(", "setKey("}) eachBetween(kSource / "src", call, ",)", take);
  for (const char* folder : {"src/app", "src/features"})
    for (const char* call : {" tell(", " ask("}) eachBetween(kSource / folder, call, ",)", take);
  return keys;
}

KeysInUse keysInScenes() {
  KeysInUse keys;
  for (auto folder : {"assets/scenes", "assets/templates"}) {
    for (std::string name : {"key", "titleKey", "descriptionKey", "infoTitleLocalisedKey"}) {
      eachBetween(kSource / folder, " " + name + "=\"", "\"",
                  [&](const std::string& key, const fs::path& file) {
                    if (!key.empty()) keys.emplace(key, file);
                  });
    }
  }
  return keys;
}

TEST(GameTexts, EveryKeyInUseIsInTheTable) {
  KeysInUse keys = keysInCode();
  EXPECT_FALSE(keys.empty());
  keys.merge(keysInScenes());
  for (auto& [key, file] : keys) EXPECT_TRUE(texts().arabic.contains(key)) << key << " in " << file;
}

Json catalogue(const std::string& name) {
  auto read = Json::parse(Files::read(kSource / "assets/LocalData" / (name + ".json")).value());
  EXPECT_TRUE(read) << name;
  return read.value_or(Json());
}

TEST(Catalogues, LanguagesDifferInWordsAlone) {
  const std::map<std::string, std::vector<std::string>> words = {
      {"Reward", {"type"}}, {"Booster", {"title", "description"}}, {"Reason", {"title", "text"}}};
  for (auto& [name, fields] : words) {
    const Json arabic = catalogue(name);
    const std::string list = arabic.members().at(0).first;
    for (auto language : {"-fa", "-en"}) {
      Json other = catalogue(name + language);
      ASSERT_EQ(other[list].size(), arabic[list].size()) << name << language;
      for (size_t i = 0; i < arabic[list].size(); ++i) {
        for (auto& field : fields) {
          Json& text = other.at(list).at(i).at(field);
          EXPECT_EQ(fixedParts(text.toText()), fixedParts(arabic[list][i][field].toText()))
              << name << language;
          text = arabic[list][i][field];
        }
      }
      EXPECT_EQ(other, arabic) << name << language;
    }
  }
}

// Parts are looked up by id alone, so one kind's id must not hide another's. Only "no hair" and "nothing
// extra" share theirs: they have no picture of their own to look up.
TEST(Catalogues, AvatarPartsAreFoundByTheirId) {
  const Json parts = catalogue("Avatar");
  std::map<int, std::string> kinds;
  for (auto& [list, entries] : parts.members()) {
    for (auto& part : entries.items()) {
      const bool isNew = kinds.emplace(part["id"].toInt(), list).second;
      EXPECT_TRUE(isNew || part["id"].toInt() == -1) << list << " " << part["id"].toInt();
    }
  }
  EXPECT_EQ(kinds[62], "faces");
  EXPECT_EQ(kinds[1], "eyes");
  EXPECT_EQ(kinds[67], "mouths");
}

TEST(Catalogues, PicturesAreDrawn) {
  for (auto name : {"Reward", "Booster", "ShopPackage"}) {
    const Json read = catalogue(name);
    for (auto& [list, entries] : read.members()) {
      for (auto& entry : entries.items()) {
        const std::string picture = entry["image_url"].toText();
        EXPECT_TRUE(fs::exists(kSource / "assets/art" / (picture + ".svg"))) << name << ": " << picture;
      }
    }
  }
}

}  // namespace
}  // namespace velmora
