/*
 * Picks what to say after a right answer. A record just passed comes first; otherwise praise is
 * given at scores 2 and 5 and at steps an interval apart.
 */
#include "features/record/record_phrases.h"

#include <random>

#include "core/localization.h"

namespace velmora {
namespace {

// Both ends are included. The generator is seeded once and shared by all calls.
int anyOf(int first, int last) {
  static std::minstd_rand random{std::random_device{}()};
  return std::uniform_int_distribution(first, last)(random);
}

// True at one score only: with a record of 12 at 13, not at 14. A record of 0 means there is none
// to pass.
bool passes(int score, int record) { return record != 0 && score == record + 1; }

}  // namespace

RecordPhrases::RecordPhrases() : motivationInterval_(anyOf(5, 8)) {}

std::string RecordPhrases::GetPhrase(int score, const RecordStats& before) {
  using Localization::GetText;
  // The greatest record goes first, so a score that passes several at once is praised for the best
  // of them.
  if (passes(score, before.bestRecord)) return GetText("My_Best_Record_Phrase");
  if (passes(score, before.weeklyRecord)) return GetText("My_Weekly_Record_Phrase");
  if (passes(score, before.dailyRecord)) return GetText("My_Daily_Record_Phrase");
  // With an interval of 6, step 1 is due at 1 * 6 + 5 = 11; once it has been given, step 2 is due
  // at 17.
  const bool due = score == motivationStep_ * motivationInterval_ + 5;
  if (due) ++motivationStep_;
  if (!due && score != 2 && score != 5) return "";
  return GetText("Random_Motivation_Phrase" + std::to_string(anyOf(1, 12)));
}

}  // namespace velmora
