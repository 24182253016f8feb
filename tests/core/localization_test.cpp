/*
 * Covers the way of a text from a CSV table to the player: CsvTable cuts rows into cells and gives
 * one language's column by key, and Localization loads the tables through a replaceable source and
 * looks keys up in the current language. Source and language are static, so they outlast a test.
 */
#include "core/localization.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "core/csv_table.h"

using namespace velmora;

namespace {

const std::string kHeader = "\"key\",\"en\",\"fa\",\"ar\"\n";

// Returns "(none)" for a key that isn't in the column, so that a missing cell can be told from an
// empty one.
std::string cell(const std::string& rows, const char* column, const std::string& key) {
  const auto texts = CsvTable(kHeader + rows).GetColumn(column);
  auto found = texts.find(key);
  return found == texts.end() ? "(none)" : found->second;
}

}  // namespace

// Quotes are not unescaped: doubled ones stay doubled inside a cell, and a run of them at its end
// is cut off. With Windows line ends the last cell keeps its quote and the carriage return. Of two
// rows with the same key the first one wins.
TEST(CsvTable, ReadsCellsAsTheyAreWritten) {
  struct {
    const char *rows, *column, *key, *text;
  } cases[] = {
      {R"("Hour","Hour","ساعت","ساعة")", "ar", "Hour", "ساعة"},
      {R"("Hour","Hour","ساعت","ساعة")", "en", "Hour", "Hour"},
      {R"("greet","Hello, friend","a","b")", "en", "greet", "Hello, friend"},
      {R"("greet","Hello, friend","a","b")", "ar", "greet", "b"},
      {R"("q","He said ""hi"" now","a","b")", "en", "q", R"(He said ""hi"" now)"},
      {R"("q","He said ""hi""","a","b")", "en", "q", R"(He said ""hi)"},
      {R"("q",  "spaces" ,a,b)", "en", "q", R"(spaces" )"},
      {R"(plain,one,two,three)", "fa", "plain", "two"},
      {"\"two\",\"cells\"", "en", "two", "cells"},
      {"\"two\",\"cells\"", "fa", "two", "(none)"},
      {"\"empty\",\"a\",\"b\",\"\"", "ar", "empty", ""},
      {"\"k\",\"first\"\n\n\"k\",\"second\"\n", "en", "k", "first"},
      {"\"k\",\"a\",\"b\",\"c\"\r\n", "ar", "k", "c\"\r"},
  };
  for (const auto& c : cases) EXPECT_EQ(cell(c.rows, c.column, c.key), c.text) << c.rows << " " << c.column;
}

TEST(CsvTable, RefusesAColumnThatIsNotThere) {
  // An unknown column is noticed only when there is a row to read; a table with nothing but its
  // header gives an empty column.
  EXPECT_THROW(CsvTable("\"key\"\n\"Hour\"").GetColumn("en"), std::out_of_range);
  EXPECT_TRUE(CsvTable("\"key\"").GetColumn("en").empty());
}

TEST(Localization, LooksTextsUpInTheCurrentLanguage) {
  Localization::textResource = [](std::string_view) { return std::nullopt; };
  EXPECT_THROW(Localization::LoadTables(), std::runtime_error);

  int loads = 0;
  Localization::textResource = [&](std::string_view name) {
    ++loads;
    return name == "localisation"
               ? std::optional(kHeader +
                               "\"Hour\",\"Hour\",\"ساعت\",\"ساعة\"\n\"none\",\"a\",\"b\",\"\"\n"
                               "\"kick\",\"$$doer kicked $$username.\"")
               : std::nullopt;
  };
  Localization::LoadTables();
  EXPECT_EQ(Localization::GetText("Hour"), "ساعة");
  // Keys are case-sensitive, and an unknown key comes back as its own text. A known key with an
  // empty text stays empty, as the next line shows.
  EXPECT_EQ(Localization::GetText("hour"), "hour");
  EXPECT_EQ(Localization::GetText("none"), "");
  EXPECT_EQ(loads, 1);

  Localization::currentLanguage = Language::Eng;
  EXPECT_EQ(Localization::GetText("Hour"), "Hour");
  // A value that looks like a placeholder must stay as it is. Replacing every match, one value
  // after the other, would give "Layla kicked Layla."
  EXPECT_EQ(Localization::GetText("kick", {{"$$username", "$$doer"}, {"$$doer", "Layla"}}),
            "Layla kicked $$doer.");
  EXPECT_EQ(Localization::GetLanguageCode(), "en");
  Localization::currentLanguage = Language::Ar;
  EXPECT_EQ(Localization::GetLanguageCode(), "ar");
}
