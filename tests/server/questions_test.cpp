/*
 * Checks the question data itself, without a server: that the category list and the question files
 * agree, and that each question can be shown and answered in three languages. read() turns a file
 * into Json, expectFits() checks one text in each language, and expectPlayable() uses it for a
 * whole question. One test starts from the category list, the other from the files in the folder.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "core/json.h"
#include "core/question_rules.h"

using namespace velmora;

namespace {

const std::filesystem::path data = std::filesystem::path(SOURCE_DIR) / "server/data";
const std::vector<std::string> languages = {"ar", "fa", "en"};

// The parser refuses invalid UTF-8, so a damaged file reads as no value.
Json read(const std::filesystem::path& path) {
  std::stringstream text;
  text << std::ifstream(path).rdbuf();
  return Json::parse(text.str()).value_or(Json());
}

// Counts characters, not bytes: the further bytes of a UTF-8 character look like 10xxxxxx, which
// the mask turns into 0x80. "گ" is 0xDA 0xAF, so only its first byte counts.
long characters(const std::string& text) {
  return std::count_if(text.begin(), text.end(), [](unsigned char byte) { return (byte & 0xC0) != 0x80; });
}

// Arabic and Persian keyboards have a yeh and a kaf of their own, which look alike and don't compare equal.
bool hasLettersOfTheOther(const std::string& language, const std::string& text) {
  // English is held against the Persian letters too, as everything but "fa" takes the second list.
  const std::vector<std::string> others = language == "fa"
                                              ? std::vector<std::string>{"ي", "ك", "ى"}
                                              : std::vector<std::string>{"ی", "ک", "گ", "چ", "پ"};
  return std::any_of(others.begin(), others.end(),
                     [&](auto& letter) { return text.find(letter) != text.npos; });
}

void expectFits(const Json& texts, long longest) {
  for (auto& language : languages) {
    // A missing language becomes an empty text, which the lower bound then refuses.
    auto text = texts[language].toText("");
    EXPECT_TRUE(characters(text) > 0 && characters(text) <= longest) << language << ": " << text;
    EXPECT_FALSE(hasLettersOfTheOther(language, text)) << language << ": " << text;
  }
}

void expectPlayable(const Json& question) {
  expectFits(question["text"], kQuestionLength);
  // ASSERT leaves only this function, so the caller goes on with the next question.
  ASSERT_EQ(question["choices"].size(), 4u);
  for (auto& choice : question["choices"].items()) expectFits(choice, kChoiceLength);
  for (auto& language : languages) {
    std::set<std::string> different;
    for (auto& choice : question["choices"].items()) different.insert(choice[language].toText(""));
    EXPECT_EQ(different.size(), 4u) << language;
  }
  EXPECT_TRUE(question["correct"].toInt(0) >= 1 && question["correct"].toInt(0) <= 4);
  EXPECT_TRUE(question["difficulty"].toInt(0) >= 1 && question["difficulty"].toInt(0) <= 3);
  if (question.has("picture")) {
    EXPECT_TRUE(std::filesystem::exists(data / "pictures" / (question["picture"].toText("") + ".svg")));
  }
}

}  // namespace

TEST(Questions, EveryCategoryHasEnoughForAMatch) {
  auto categories = read(data / "categories.json");
  // A damaged list reads as an empty value; without this the loop would pass without checking
  // anything.
  ASSERT_GT(categories.size(), 0u);
  std::set<int> ids;
  for (auto& category : categories.items()) {
    SCOPED_TRACE(category.dump());
    EXPECT_TRUE(ids.insert(category["id"].toInt()).second);
    expectFits(category["title"], 20);
    auto file = read(data / "questions" / (category["questions"].toText("") + ".json"));
    EXPECT_GE(file["questions"].size(), 10u);
    EXPECT_EQ(file["title"], category["title"]);
  }
}

TEST(Questions, CanBeShownAndAnsweredInEveryLanguage) {
  // Shared by all files, so a question that is repeated in another file is found as well.
  std::set<std::string> asked;
  for (auto& entry : std::filesystem::directory_iterator(data / "questions")) {
    auto file = read(entry.path());
    EXPECT_EQ(file["category"].toText("") + ".json", entry.path().filename());
    // The right choices count from 1 to 4, so place 0 stays unused; at() throws for a number
    // beyond 4.
    std::vector<int> positions(5);
    for (auto& question : file["questions"].items()) {
      SCOPED_TRACE(entry.path().filename().string() + ": " + question["text"]["en"].toText(""));
      expectPlayable(question);
      ++positions.at(question["correct"].toInt());
      for (auto& language : languages) {
        // Questions about a picture may share their words.
        auto key = language + question["text"][language].toText("") + question["picture"].toText("");
        EXPECT_TRUE(asked.insert(key).second) << language;
      }
    }
    auto most = *std::max_element(positions.begin(), positions.end());
    // At most 40 percent of the right answers may share a position. Of 10 questions, 4 pass with
    // 40 <= 40, and 5 fail with 50 > 40.
    EXPECT_LE(most * 10, static_cast<int>(file["questions"].size()) * 4) << "one position is right too often";
  }
}
