/*
 * Decides whether the text of a question can be used, in two stages. `checked` tidies a draft and
 * refuses what can't be shown or played, so its writer hears of it at once. flawIn looks at a
 * question whose words and category are already set and only returns a reason, which doesn't stop
 * it from being sent. Both compare texts through asSeen, so that equal looks count and not equal
 * bytes.
 */
#include "server/questions/question_check.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "core/question_rules.h"
#include "core/text/text.h"
#include "core/text/utf16.h"
#include "core/text/utf8.h"

namespace velmora::server {

namespace {

constexpr Phrase kNoQuestion{"اكتب السؤال أولا.", "اول سؤال را بنویسید.", "Please write the question first."};
constexpr Phrase kNoChoice{"اكتب الخيارات الأربعة كلها.", "هر چهار گزینه را بنویسید.",
                           "Please write all four choices."};
constexpr Phrase kEqualChoices{"هناك خياران متطابقان. غير أحدهما.",
                               "دو گزینه یکسان‌اند. یکی را عوض کنید.",
                               "Two of the choices are the same. Please change one."};
constexpr Phrase kTooLong{
    "النص طويل ولا يتسع له مكان السؤال. اختصره قليلا.",
    "متن بلند است و در کارت سؤال جا نمی‌شود. کمی کوتاهش کنید.",
    "This is too long for a question card. Please make it a little shorter."};

enum Reason { kMisspelt = 4, kUnclear = 5, kRepeated = 6 };  // of the catalogue

std::string tidied(std::string_view text) {
  std::string tidy;
  for (const char c : text)
    if (static_cast<unsigned char>(c) > ' ')
      tidy += c;
    else if (!tidy.ends_with(' '))
      tidy += ' ';
  return trimmed(tidy);
}

// What tells texts apart on the screen: there, all digits are those of the language, and the letters of an
// Arabic and a Persian keyboard look alike.
std::string asSeen(std::string_view text) {
  std::string seen;
  for (size_t at = 0; at < text.size();) {
    const char32_t c = Utf8::next(text, at);
    const auto code = static_cast<UChar32>(c);
    // Blanks and invisible signs such as the zero-width non-joiner are dropped, so a text made of
    // nothing else comes out empty and counts as not written.
    if (u_isUWhiteSpace(code) || u_charType(code) == U_FORMAT_CHAR) continue;
    // Gives -1 for what is no digit. "۱۲" and "12" both become "12".
    const int digit = u_charDigitValue(code);
    Utf8::append(seen, digit >= 0  ? U'0' + static_cast<char32_t>(digit)
                       : c == U'ي' ? U'ی'
                       : c == U'ك' ? U'ک'
                                   : c);
  }
  return seen;
}

bool isInLanguage(std::string_view text, Edition edition) {
  for (size_t at = 0; at < text.size();) {
    const auto code = static_cast<UChar32>(Utf8::next(text, at));
    const bool arabic = u_charDirection(code) == U_RIGHT_TO_LEFT_ARABIC;
    // One letter of the right script is enough, so foreign names may stand in a question. Digits
    // and punctuation alone don't count as a language.
    if (u_isalpha(code) && arabic == (edition != Edition::English)) return true;
  }
  return false;
}

bool hasStuckKey(std::string_view text) {  // "whaaaat"
  char32_t last = 0;
  for (size_t at = 0, times = 0; at < text.size();) {
    const char32_t c = Utf8::next(text, at);
    times = c == last ? times + 1 : 1;
    // Only letters count, so "10000" passes, and so do three equal letters in a row.
    if (times == 4 && u_isalpha(static_cast<UChar32>(c))) return true;
    last = c;
  }
  return false;
}

}  // namespace

Draft checked(Draft draft) {
  draft.question = tidied(draft.question);
  if (asSeen(draft.question).empty()) throw Refusal(kNoQuestion);
  if (Utf16::length(draft.question) > kQuestionLength) throw Refusal(kTooLong);
  std::vector<std::string> seen;
  for (auto& choice : draft.choices) {
    choice = tidied(choice);
    seen.push_back(asSeen(choice));
    if (seen.back().empty()) throw Refusal(kNoChoice);
    if (Utf16::length(choice) > kChoiceLength) throw Refusal(kTooLong);
  }
  // Sorting brings equal choices side by side, which is all that adjacent_find sees. The draft
  // keeps its own order, on which the right choice depends.
  std::ranges::sort(seen);
  if (std::ranges::adjacent_find(seen) != seen.end()) throw Refusal(kEqualChoices);
  return draft;
}

int flawIn(World& world, const Question& question) {
  const auto edition = world.questions.category(question.category)->edition;
  const auto& text = question.text.in(edition);
  // A single word is no question.
  if (text.find(' ') == text.npos || !isInLanguage(text, edition)) return kUnclear;
  if (hasStuckKey(text)) return kMisspelt;
  // Lower case as well, since asSeen leaves the case of letters alone.
  const auto inShort = [&](const Question& one) { return asSeen(lowerCase(one.text.in(edition))); };
  constexpr const char* kOthers =  // that are asked already, or soon will be
      "SELECT id FROM questions WHERE source = ? AND category IN (0, ?) AND id != ? "
      "AND (judged = 0 OR (judged = 1 AND NOT flaw))";
  // Declined questions may be written anew, and one that waits with a flaw blocks nobody. The
  // question's own id is left out, or a stored one would repeat itself.
  const auto others = world.rows(kOthers, {question.source, question.category, question.id});
  const bool repeated = std::ranges::any_of(others, [&](const Json& other) {
    return inShort(world.question(other["id"].toInt64())) == inShort(question);
  });
  return repeated ? kRepeated : 0;
}

}  // namespace velmora::server
